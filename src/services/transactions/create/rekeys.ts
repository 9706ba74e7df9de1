import { makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { asSingle, encodeNote, getFreshParams } from './building';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import type {
  RekeyInput,
  RekeyParams,
  RekeyReverseInput,
  SingleTransaction,
} from '@/services/transactions/types';

const VERIFICATION_NOTE = 'Airgap signer verification - DO NOT SUBMIT';

/** Without `rekeyToAddress`, it is the key for reversing an earlier rekeying. */
export function getRekeyCacheKey(input: RekeyParams): string {
  const { fromAddress, rekeyToAddress, note = '' } = input;
  const networkId = NetworkService.getInstance(input.networkId).getCurrentNetworkId();
  const kind = rekeyToAddress === undefined ? 'rekey:reverse' : 'rekey';
  return [kind, fromAddress, rekeyToAddress ?? '', note, networkId].join(':');
}

export function buildRekey(input: RekeyInput): Promise<SingleTransaction> {
  return withErrorContext('Rekey transaction build failed', async () => {
    const { fromAddress, rekeyToAddress, note, networkId } = input;
    const suggestedParams = await getFreshParams(NetworkService.getInstance(networkId));
    if (!isValidAddress(fromAddress)) throw new Error('Invalid source address');
    if (!isValidAddress(rekeyToAddress)) throw new Error('Invalid rekey target address');
    if (fromAddress === rekeyToAddress) throw new Error('Cannot rekey an account to itself');
    return paymentToSelf(fromAddress, { rekeyTo: rekeyToAddress, note, suggestedParams });
  });
}

export function buildRekeyReverse(input: RekeyReverseInput): Promise<SingleTransaction> {
  return withErrorContext('Rekey reverse transaction build failed', async () => {
    const { fromAddress, note, networkId } = input;
    const suggestedParams = await getFreshParams(NetworkService.getInstance(networkId));
    if (!isValidAddress(fromAddress)) throw new Error('Invalid source address');
    return paymentToSelf(fromAddress, { rekeyTo: fromAddress, note, suggestedParams });
  });
}

/** Signed by an air-gapped signer to prove that it has the key. It is never submitted. */
export function buildVerification(input: {
  signerAddress: string;
  networkId?: NetworkId;
}): Promise<SingleTransaction> {
  return withErrorContext('Verification transaction build failed', async () => {
    const { signerAddress, networkId } = input;
    const suggestedParams = await getFreshParams(NetworkService.getInstance(networkId));
    if (!isValidAddress(signerAddress)) throw new Error('Invalid signer address');
    return paymentToSelf(signerAddress, { note: VERIFICATION_NOTE, suggestedParams });
  });
}

type PaymentParams = Parameters<typeof makePaymentTxnWithSuggestedParamsFromObject>[0];

function paymentToSelf(
  address: string,
  { note, ...params }: Pick<PaymentParams, 'rekeyTo' | 'suggestedParams'> & { note?: string },
): SingleTransaction {
  return asSingle(
    makePaymentTxnWithSuggestedParamsFromObject({
      ...params,
      sender: address,
      receiver: address,
      amount: 0n,
      note: encodeNote(note),
    }),
  );
}
