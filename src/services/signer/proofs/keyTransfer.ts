import { makePaymentTxnWithSuggestedParamsFromObject, type Transaction } from 'algosdk';

import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { distinctLabel } from '@/services/accounts/record/distinctLabel';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AccountExistsError } from '@/services/model/errors';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { signOffline } from '@/services/secure/offlineSigning';
import { normalizeBase64ToHex, parseArc0300AccountImportUri } from '@/utils/uris/arc0300';
import { checkProof } from './checkProof';
import { explainSignerCode } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { sanitizeAccountLabel } from '@/utils/sanitizeText';

// Both phones create the same payment from these values. Don't change them: the phones may run different app versions.
const NOTE = 'Airgap signer verification - DO NOT SUBMIT';
const GENESIS_ID = 'zun-mainnet';
/** Not the hash of any network, so that the payment can't be submitted and its signature doesn't become public. */
const GENESIS_HASH = 'zun-wallet/key-transfer/proof/v1';

function createVerificationPayment(address: string): Transaction {
  const utf8 = new TextEncoder();
  return makePaymentTxnWithSuggestedParamsFromObject({
    sender: address,
    receiver: address,
    amount: 0,
    note: utf8.encode(NOTE),
    suggestedParams: {
      flatFee: true,
      fee: 1000,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisID: GENESIS_ID,
      genesisHash: utf8.encode(GENESIS_HASH),
    },
  });
}

/** On the signer: imports the first key of the wallet's QR code, unless it is already stored. */
export async function importTransferredKey(
  text: string,
): Promise<Pick<AccountRecord, 'address' | 'label'>> {
  const uri = parseArc0300AccountImportUri(text);
  if (!uri) {
    const advice = explainSignerCode(text, true);
    throw new Error(advice ?? 'Invalid QR code format. Expected an ARC-300 account import URI.');
  }
  if (uri.kind !== 'standard') throw new Error('This QR code does not contain a private key.');
  const [entry] = uri.entries;
  if (!entry?.privateKeyBase64) throw new Error('No private key found in QR code.');

  const privateKey = normalizeBase64ToHex(entry.privateKeyBase64);
  const { address } = MultiAccountWalletService.importFromPrivateKey(privateKey);
  const accounts = await MultiAccountWalletService.getAllAccounts();
  try {
    const { label } = await MultiAccountWalletService.importStandardAccount({
      privateKey,
      label: distinctLabel(sanitizeAccountLabel(entry.name), address, accounts),
    });
    return { address, label };
  } catch (error) {
    if (!(error instanceof AccountExistsError)) throw error;
    const known = await MultiAccountWalletService.findAccountByAddress(address);
    if (!known || !hasOwnKey(known)) throw error;
    return { address, label: known.label };
  }
}

/** On the signer: proves with the stored key that it was imported. After scanning this, the wallet deletes its key. */
export async function createKeyConfirmation(address: string, pin?: string): Promise<string> {
  AccountSecureStorage.clearPrivateKeyCache(); // to prove that the key can be read from the storage
  const signed = await signOffline(createVerificationPayment(address), address, pin);
  const response = RemoteSignerService.createSuccessResponse(`verify-${Date.now()}`, [signed]);
  return RemoteSignerService.encodePayload(response);
}

/** On the wallet: throws unless the scanned text is a signer's confirmation for this account. */
export function checkKeyConfirmation(text: string, address: string): void {
  checkProof(text, createVerificationPayment(address));
}
