import type { RekeyInfo } from '../network/types';
import type {
  AccountRecord,
  LedgerAccountRecord,
  RekeyedAccountRecord,
  WalletRecord,
} from './types';

const unfinished = (): never => {
  throw new Error('The rekey manager is not built yet');
};

/** Who signs for an account with a certain auth address. */
export interface SigningAuthority {
  accountAddress: string;
  canSign: boolean;
  signingAccountId?: string;
  signingAddress?: string;
  isLedger?: true;
  isRemoteSigner?: true;
  signingDeviceId?: string;
  signingDeviceName?: string;
  deviceConnected?: boolean;
  deviceAvailable?: boolean;
  transportType?: 'ble' | 'usb';
}

/** A Ledger account with what is known of its device. */
export interface LedgerSigningInfo {
  accountId: string;
  address: string;
  deviceId: string;
  deviceName?: string;
  derivationIndex: number;
  derivationPath: string;
  isDeviceConnected: boolean;
  /** Connected, remembered or discovered. */
  isDeviceAvailable: boolean;
  requiresConnection: true;
  transportType?: 'ble' | 'usb';
  lastDeviceConnection?: string;
}

/** Keeps account records in step with the chain's rekey state. Stores nothing itself. */
export class RekeyManager {
  private static readonly instance = new RekeyManager();

  static getInstance(): RekeyManager {
    return RekeyManager.instance;
  }

  async checkSigningAuthority(
    accountAddress: string,
    authAddress: string,
    wallet: WalletRecord,
  ): Promise<SigningAuthority> {
    return unfinished();
  }

  /** The record as the rekey state wants it, for `updateAccountMetadata`; never fails. */
  async updateAccountWithRekeyInfo(
    account: AccountRecord,
    info: RekeyInfo,
    wallet: WalletRecord,
  ): Promise<AccountRecord> {
    return unfinished();
  }

  findSigningAccount(
    account: RekeyedAccountRecord,
    wallet: WalletRecord,
  ): AccountRecord | undefined {
    return unfinished();
  }

  /** The record after a rekey to one of the wallet's Ledger accounts. */
  async rekeyToLedger(
    account: AccountRecord,
    target: { id: string },
    wallet: WalletRecord,
  ): Promise<RekeyedAccountRecord> {
    return unfinished();
  }

  /** The record after a rekey to one of the wallet's remote-signer accounts. */
  async rekeyToAirgap(
    account: AccountRecord,
    target: { id: string },
    wallet: WalletRecord,
  ): Promise<RekeyedAccountRecord> {
    return unfinished();
  }

  async getLedgerSigningDetails(account: LedgerAccountRecord): Promise<LedgerSigningInfo> {
    return unfinished();
  }
}
