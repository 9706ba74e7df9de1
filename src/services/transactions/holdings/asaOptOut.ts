import {
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { toError } from '@/utils/errors/errorCauses';
import { DEFAULT_NETWORK_ID, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { type OptInValidation, readAsaAccount, refusalToSign } from './asaHolding';
import { getFreshParams } from '@/services/transactions/create/building';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { SigningCallbacks } from '@/services/transactions/types';
import { changeHolding } from './changeHolding';

export interface OptOutRequest {
  assetId: number;
  from: string;
  /** The balance that the user has agreed to give away, in base units. */
  amount?: bigint;
  networkId?: NetworkId;
  creator?: string;
  suggestedParams?: SuggestedParams;
}

/** More would be given away than the user agreed to. Nothing was signed. */
export class HoldingGrewError extends Error {
  override readonly name = 'HoldingGrewError';

  constructor() {
    super('You have received more of this asset in the meantime. Nothing was removed.');
  }
}

/**
 * Sends `amount` back to the asset's creator and closes the holding to the account itself. The chain refuses this if
 * the balance isn't 0 by then, so the account never gives away more than the user agreed to.
 */
export async function buildAsaOptOutTransaction({
  assetId,
  from,
  amount = 0n,
  networkId = DEFAULT_NETWORK_ID,
  ...known
}: OptOutRequest): Promise<Transaction> {
  // On another network the same id is another asset, with another creator
  const network = NetworkService.getInstance(networkId).pinned();
  return makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: from,
    receiver: amount > 0n ? (known.creator ?? (await readCreator(assetId, network))) : from,
    closeRemainderTo: from,
    amount,
    assetIndex: assetId,
    suggestedParams: known.suggestedParams ?? (await getFreshParams(network)),
  });
}

async function readCreator(assetId: number, network: NetworkService): Promise<string> {
  const { params } = await network.getAlgodClient().getAssetByID(assetId).do();
  if (!params?.creator) throw new Error(`Asset ${assetId} not found`);
  return params.creator;
}

/** Never rejects. If the check itself fails, the result contains the error. */
export async function validateAsaOptOut(
  address: string,
  assetId: number,
  networkId: NetworkId = DEFAULT_NETWORK_ID,
): Promise<OptInValidation> {
  try {
    const refusal = await refusalToSign(address, networkId);
    if (refusal) return { valid: false, error: refusal };
    const { holding } = await readAsaAccount(address, assetId, networkId);
    if (holding === undefined) return { valid: false, error: 'Not opted into this asset' };
    if (holding === 0n) return { valid: true, amount: holding };
    const warning = `You have a balance of ${holding} units. This will be sent back to the asset creator.`;
    return { valid: true, warning, amount: holding };
  } catch (error) {
    return { valid: false, error: `Failed to validate opt-out: ${explainFailure(toError(error))}` };
  }
}

/**
 * `approvedAmount` is the balance that the user has agreed to give away. Rejects with a `HoldingGrewError` if the
 * account holds more by now.
 */
export async function submitAsaOptOut(
  assetId: number,
  address: string,
  networkId: NetworkId,
  pin?: string,
  approvedAmount = 0n,
  callbacks?: SigningCallbacks,
): Promise<SendOutcome> {
  const { valid, error, amount = 0n } = await validateAsaOptOut(address, assetId, networkId);
  if (!valid) throw new Error(error);
  if (amount > approvedAmount) throw new HoldingGrewError();
  return changeHolding({
    wanted: 'removed',
    assetId,
    address,
    networkId,
    pin,
    callbacks,
    build: () => buildAsaOptOutTransaction({ assetId, from: address, amount, networkId }),
  });
}
