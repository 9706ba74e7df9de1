import type { Transaction } from 'algosdk';

import type { LedgerSigningInfo } from '../accounts/rekeyManager';
import type { LedgerAccountRecord } from '../accounts/types';
import type { NetworkId } from '../network/networks';

const unfinished = (): never => {
  throw new Error('The key manager is not built yet');
};

/** Who signs for an address on one network. */
export interface SigningInfo {
  /** False together with a `signingAccountId`: that Ledger account signs, on its device. */
  canSign: boolean;
  signingAddress: string;
  signingAccountId?: string;
  isRekeyed: boolean;
  authAddress?: string;
}

/** The one place where a transaction is signed for an account of the wallet. */
export class SecureKeyManager {
  /** The encoded signed transaction. Without a network id the active network's rekey state counts. */
  static async signTransaction(
    transaction: Transaction,
    signerAddress: string,
    pin?: string,
    networkId?: NetworkId,
  ): Promise<Uint8Array> {
    return unfinished();
  }

  /** Never fails. */
  static async getSigningInfo(address: string, networkId?: NetworkId): Promise<SigningInfo> {
    return unfinished();
  }

  static async getLedgerSigningInfo(
    idOrAddress: string,
    options?: { lookupByAddress?: boolean },
  ): Promise<LedgerSigningInfo> {
    return unfinished();
  }

  /** Resolves once the account's device is connected and its Algorand app answers. */
  static async ensureLedgerDeviceReady(account: LedgerAccountRecord): Promise<void> {
    unfinished();
  }

  /** The account's 25 words. */
  static async getMnemonic(address: string, pin?: string): Promise<string> {
    return unfinished();
  }

  /** The account's 64-byte secret key; the caller wipes it after use. */
  static async getPrivateKey(
    request: { address: string; purpose: string },
    pin?: string,
  ): Promise<Uint8Array> {
    return unfinished();
  }
}
