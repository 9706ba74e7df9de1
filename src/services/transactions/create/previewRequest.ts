import {
  assignGroupID,
  base64ToBytes,
  bytesToBase64,
  makeApplicationNoOpTxnFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { genesisHashes } from '@/services/network/genesisHashes';
import { MIN_FEE, type NetworkId } from '@/services/network/networks';
import { callFields } from '@/services/network/node/contractSimulation';
import type { SigningRequest, TransactionRequest } from '@/services/transactions/types';
import { arc200TransferCall } from './Arc200TransactionService';
import { arc72TransferCall } from './Arc72TransactionService';
import { encodeNote } from './building';
import { buildMbrPayment, MBR_PAYMENT } from './contractCalls';
import { makeApplicationCall, makeKeyreg } from './directTransactions';
import { determineAssetType, makeAssetTransfer, makePayment } from './transfers';

/**
 * The transactions of a request in Base64, for the review. Only what a node tells is missing: their valid rounds, and
 * the boxes of a token's contract. None if they can't be built, for example for application 0.
 *
 * @param cost In base units of the coin: the fees and, for a token, the payment for a new holder.
 */
export function previewRequest(
  request: Pick<SigningRequest, 'keyregParams' | 'applParams' | 'transferParams'>,
  networkId: NetworkId,
  cost: bigint,
): string[] {
  const genesisHash = base64ToBytes(genesisHashes[networkId]);
  const rounds = { firstValid: 1, lastValid: 1 };
  const params = { fee: cost, flatFee: true, minFee: MIN_FEE, genesisHash, ...rounds };
  const { keyregParams, applParams, transferParams } = request;
  try {
    return [
      ...(keyregParams ? [makeKeyreg(keyregParams, params)] : []),
      ...(applParams ? [makeApplicationCall(applParams, params)] : []),
      ...(transferParams ? makeTransfer(transferParams, params) : []),
    ].map((transaction) => bytesToBase64(transaction.toByte()));
  } catch {
    return [];
  }
}

function makeTransfer(transfer: TransactionRequest, params: SuggestedParams): Transaction[] {
  const kind = determineAssetType(transfer);
  if (kind === 'zun') return [makePayment(transfer, params)];
  if (kind === 'asa') return [makeAssetTransfer(transfer, params)];
  const { from, contractId = 0, tokenId = 0n } = transfer;
  const call =
    kind === 'arc200'
      ? arc200TransferCall({ ...transfer, contractId })
      : arc72TransferCall({ ...transfer, contractId, tokenId });
  const make = (fee: bigint) =>
    makeApplicationNoOpTxnFromObject({
      ...callFields(call, { ...params, fee }),
      note: encodeNote(call.note),
    });
  const cost = BigInt(params.fee);
  if (cost <= MBR_PAYMENT) return [make(cost)];
  const payment = buildMbrPayment(contractId, from, '', { ...params, fee: 0 });
  return assignGroupID([payment, make(cost - MBR_PAYMENT)]);
}
