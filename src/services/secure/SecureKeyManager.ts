import type { Transaction } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { processInChunks } from '@/utils/async/processInChunks';
import { LedgerAccountError } from '@/services/model/errors';
import {
  type LedgerSigningInfo,
  getLedgerSigningDetails,
} from '@/services/accounts/ledger/ledgerDetails';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import { accountAt, requireWallet } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import type { NetworkId } from '@/services/network/networks';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { phraseOfSecretKey } from '@/services/keyStore/keyMaterial';
import {
  ensureLedgerDeviceReady,
  type LedgerSigningCallbacks,
  signWithLedger,
} from './ledgerSigning';
import { findSigner, type Signer } from './signers';
import { getSigningInfo } from './signingInfo';

export type { SigningInfo } from './signingInfo';

/** Signs the transactions of the wallet's accounts. */
export class SecureKeyManager {
  static getSigningInfo = getSigningInfo;
  static ensureLedgerDeviceReady = ensureLedgerDeviceReady;

  /** Returns the encoded signed transaction. The default network is the active one. */
  static async signTransaction(
    transaction: Transaction,
    signerAddress: string,
    pin?: string,
    networkId?: NetworkId,
  ): Promise<Uint8Array> {
    const signed = await this.signTransactions([transaction], signerAddress, pin, networkId);
    return signed[0]!;
  }

  /**
   * Signs several transactions with one authorisation. Pass the `networkId` of the transactions, as the account may be
   * rekeyed on one network only, or the `signer` if it was already found for that network.
   */
  static async signTransactions(
    transactions: readonly Transaction[],
    signerAddress: string,
    pin?: string,
    networkId?: NetworkId,
    { signer, ...watch }: LedgerSigningCallbacks & { signer?: Signer } = {},
  ): Promise<Uint8Array[]> {
    if (!signer) requireAccount(accountAt(requireWallet(await readWallet()), signerAddress));
    const { keyHolder, authAddress, failure } =
      signer ?? (await findSigner(signerAddress, networkId));
    if (failure) throw failure;
    if (!keyHolder || keyHolder.type === AccountType.REMOTE_SIGNER) {
      throw new Error(
        authAddress
          ? 'Cannot sign transactions for this rekeyed account - signing key not available'
          : 'Cannot sign transactions for watch-only accounts',
      );
    }
    if (keyHolder.type === AccountType.LEDGER)
      return signWithLedger(transactions, keyHolder, watch);

    const secretKey = await withReleaseErrorContext(() =>
      AccountSecureStorage.getPrivateKey(keyHolder.id, pin),
    );
    const signed: Uint8Array[] = [];
    try {
      // If the key isn't the sender's, `signTxn` adds its address as the auth address
      await processInChunks(transactions, (transaction) =>
        signed.push(transaction.signTxn(secretKey)),
      );
      return signed;
    } finally {
      secretKey.fill(0);
    }
  }

  static async getLedgerSigningInfo(
    idOrAddress: string,
    { lookupByAddress = true }: { lookupByAddress?: boolean } = {},
  ): Promise<LedgerSigningInfo> {
    const wallet = requireWallet(await readWallet());
    const account =
      wallet.accounts.find(({ id }) => id === idOrAddress) ??
      (lookupByAddress ? accountAt(wallet, idOrAddress) : undefined);
    if (!account) {
      throw new LedgerAccountError('Ledger account not found', 'LEDGER_ACCOUNT_NOT_FOUND');
    }
    const own = ownAccount(account);
    if (own.type !== AccountType.LEDGER) {
      throw new LedgerAccountError(
        'Account is not Ledger-controlled',
        'LEDGER_ACCOUNT_TYPE_MISMATCH',
      );
    }
    return getLedgerSigningDetails(own);
  }

  /** Returns the account's own recovery phrase, even if the account is rekeyed. */
  static async getMnemonic(address: string, pin?: string): Promise<string> {
    try {
      const account = requireAccount(accountAt(requireWallet(await readWallet()), address));
      const { type } = ownAccount(account);
      if (type === AccountType.LEDGER || type === AccountType.REMOTE_SIGNER) {
        throw new Error('This account type does not have a recovery phrase');
      }
      const secretKey = await AccountSecureStorage.getPrivateKey(account.id, pin);
      try {
        return phraseOfSecretKey(secretKey);
      } finally {
        secretKey.fill(0);
      }
    } catch (cause) {
      throw new Error(`Failed to retrieve recovery phrase: ${errorMessage(cause)}`, { cause });
    }
  }

  /** Returns the account's 64-byte secret key, which the caller must wipe after use. */
  static async getPrivateKey(
    { address }: { address: string; purpose?: string },
    pin?: string,
  ): Promise<Uint8Array> {
    return withReleaseErrorContext(async () => {
      const account = requireAccount(accountAt(requireWallet(await readWallet()), address));
      return AccountSecureStorage.getPrivateKey(account.id, pin);
    });
  }
}

async function withReleaseErrorContext(release: () => Promise<Uint8Array>): Promise<Uint8Array> {
  try {
    return await release();
  } catch (cause) {
    throw new Error(`Failed to retrieve private key: ${errorMessage(cause)}`, { cause });
  }
}

function requireAccount(account: AccountRecord | undefined): AccountRecord {
  if (!account) throw new Error('Account not found');
  return account;
}
