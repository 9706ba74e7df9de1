import {
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { toError } from '@/utils/errors/errorCauses';
import { formatExactCoins, formatFixed } from '@/utils/numbers/formatting';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { DEFAULT_NETWORK_ID, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { type OptInValidation, readAsaAccount, refusalToSign } from './asaHolding';
import { getFreshParams } from '@/services/transactions/create/building';
import { explainMissingCoins } from '@/services/transactions/refusals';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { SigningCallbacks } from '@/services/transactions/types';
import { changeHolding } from './changeHolding';

/** Each asset raises the minimum balance by 0.1 coins. */
const MBR_COST = 100_000n;

export interface OptInRequest {
  assetId: number;
  from: string;
  networkId?: NetworkId;
  suggestedParams?: SuggestedParams;
}

/** An account opts in by sending itself an amount of 0. */
export async function buildAsaOptInTransaction({
  assetId,
  from,
  networkId = DEFAULT_NETWORK_ID,
  suggestedParams,
}: OptInRequest): Promise<Transaction> {
  return makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: from,
    receiver: from,
    amount: 0,
    assetIndex: assetId,
    suggestedParams:
      suggestedParams ?? (await getFreshParams(NetworkService.getInstance(networkId))),
  });
}

/** Never rejects. If the check itself fails, the result contains the error. */
export async function validateAsaOptIn(
  address: string,
  assetId: number,
  networkId: NetworkId = DEFAULT_NETWORK_ID,
): Promise<OptInValidation> {
  try {
    const refusal = await refusalToSign(address, networkId);
    if (refusal) return { valid: false, error: refusal };
    const account = await readAsaAccount(address, assetId, networkId);
    if (account.holding !== undefined)
      return { valid: false, error: 'Already opted into this asset', amount: account.holding };
    const { fee } = await buildAsaOptInTransaction({ assetId, from: address, networkId });
    const missing = explainMissingCoins(account, MBR_COST + fee, networkId);
    if (!missing) return { valid: true, mbrCost: MBR_COST };
    const coins = formatCoinsWithSymbol(formatFixed(0.1, 1), networkId);
    const feeText = formatCoinsWithSymbol(fee, networkId, formatExactCoins);
    const error = `Insufficient balance for opt-in. Need ${coins} for minimum balance requirement and ${feeText} for the fee. ${missing}`;
    return { valid: false, error, mbrCost: MBR_COST };
  } catch (error) {
    return { valid: false, error: `Failed to validate opt-in: ${explainFailure(toError(error))}` };
  }
}

export async function submitAsaOptIn(
  assetId: number,
  address: string,
  networkId: NetworkId,
  pin?: string,
  callbacks?: SigningCallbacks,
): Promise<SendOutcome> {
  // Only checked for a new transaction: an earlier one may have done it already
  async function build(): Promise<Transaction> {
    const { valid, error, amount } = await validateAsaOptIn(address, assetId, networkId);
    // If the account already holds it, an opt-out can still arrive, which this prevents
    if (!valid && amount === undefined) throw new Error(error);
    return buildAsaOptInTransaction({ assetId, from: address, networkId });
  }
  return changeHolding({ wanted: 'held', assetId, address, networkId, pin, callbacks, build });
}
