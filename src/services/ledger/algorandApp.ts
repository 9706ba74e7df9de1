import type { Transaction } from 'algosdk';

import { LedgerDeviceNotConnectedError } from '../accounts/errors';
import type { LedgerAppInfo, LedgerDerivedAccount, LedgerSignResult } from './types';

/** The Algorand app on the connected device. */
export class LedgerAlgorandService {
  async verifyApp(options?: {
    requireAppOpen?: boolean;
    minVersion?: string;
  }): Promise<LedgerAppInfo> {
    throw new LedgerDeviceNotConnectedError();
  }

  async deriveAccount(
    derivationIndex: number,
    options?: { displayOnDevice?: boolean },
  ): Promise<LedgerDerivedAccount> {
    throw new LedgerDeviceNotConnectedError();
  }

  async deriveAccounts(
    startIndex: number,
    count: number,
    options?: { displayFirst?: boolean },
  ): Promise<LedgerDerivedAccount[]> {
    throw new LedgerDeviceNotConnectedError();
  }

  async signTransaction(request: {
    transaction: Transaction | Uint8Array;
    derivationIndex: number;
    signerAddress?: string;
  }): Promise<LedgerSignResult> {
    throw new LedgerDeviceNotConnectedError();
  }
}

export const ledgerAlgorandService = new LedgerAlgorandService();
