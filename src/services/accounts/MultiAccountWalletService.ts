import type { LedgerDerivedAccount, LedgerDeviceInfo } from '../ledger/types';
import type {
  AddRemoteSignerAccountParams,
  AddWatchAccountParams,
  CreateStandardAccountParams,
  DetectLedgerAccountsOptions,
  DetectRekeyedAccountParams,
  ImportAuthAccountParams,
  ImportLedgerAccountParams,
  ImportStandardAccountParams,
} from './params';
import type {
  AccountRecord,
  DetectedLedgerAccount,
  LedgerAccountRecord,
  RekeyedAccountRecord,
  RemoteSignerAccountRecord,
  StandardAccountRecord,
  WalletRecord,
  WalletSettings,
  WatchAccountRecord,
} from './types';

const unfinished = (): never => {
  throw new Error('The account service is not built yet');
};

/** Gives the record as it should be now; runs inside the queue of changes, so it must not change the wallet itself. */
export type AccountChange = (
  current: AccountRecord,
  wallet: WalletRecord,
) => AccountRecord | Promise<AccountRecord>;

/**
 * The accounts of the wallet.
 *
 * Nothing is kept in memory. Changes run one after another, each on the record as it is stored then.
 * "No wallet" and "the wallet could not be read" are different answers: the second one rejects.
 */
export class MultiAccountWalletService {
  /** The stored wallet, or null when there is none. Rejects when it could not be read. */
  static async getCurrentWallet(): Promise<WalletRecord | null> {
    return unfinished();
  }

  static async getAllAccounts(): Promise<AccountRecord[]> {
    return unfinished();
  }

  static async findAccountByAddress(address: string): Promise<AccountRecord | null> {
    return unfinished();
  }

  static async getAccount(accountId: string): Promise<AccountRecord> {
    return unfinished();
  }

  static async getAccountCount(): Promise<number> {
    return unfinished();
  }

  static async getWatchAccountCount(): Promise<number> {
    return unfinished();
  }

  static async getRemoteSignerAccountCount(): Promise<number> {
    return unfinished();
  }

  /** Replaces the whole wallet, for a restore. */
  static async storeWallet(wallet: WalletRecord): Promise<void> {
    unfinished();
  }

  /**
   * Changes one account on the basis of its stored record. Whoever looked something up before (a picture,
   * the rekey state) passes the change of just the fields it owns:
   * `updateAccountMetadata(id, (account) => ({ ...account, avatarUrl }))`.
   */
  static async updateAccountMetadata(
    accountId: string,
    change: AccountChange,
  ): Promise<AccountRecord> {
    return unfinished();
  }

  /** An empty label removes it. */
  static async updateAccountLabel(accountId: string, label: string): Promise<AccountRecord> {
    return unfinished();
  }

  static async updateSettings(settings: Partial<WalletSettings>): Promise<WalletSettings> {
    return unfinished();
  }

  static async setActiveAccount(accountId: string): Promise<void> {
    unfinished();
  }

  /** Deletes the account and its key. */
  static async deleteAccount(accountId: string): Promise<void> {
    unfinished();
  }

  static async clearAllWallets(): Promise<void> {
    unfinished();
  }

  static getDefaultWalletSettings(): WalletSettings {
    return unfinished();
  }

  /** A new key pair and its recovery phrase; stores nothing. */
  static generateWallet(): {
    account: { address: string; publicKey: Uint8Array };
    mnemonic: string;
  } {
    return unfinished();
  }

  static importFromMnemonic(phrase: string): { address: string; publicKey: Uint8Array } {
    return unfinished();
  }

  static importFromPrivateKey(hex: string): { address: string; publicKey: Uint8Array } {
    return unfinished();
  }

  static validateAddress(address: string): boolean {
    return unfinished();
  }

  static validateMnemonic(phrase: string): boolean {
    return unfinished();
  }

  static async createStandardAccount(
    params: CreateStandardAccountParams,
  ): Promise<StandardAccountRecord> {
    return unfinished();
  }

  /** The answer carries the recovery phrase in `mnemonic`; no stored copy does. */
  static async importStandardAccount(
    params: ImportStandardAccountParams,
  ): Promise<StandardAccountRecord> {
    return unfinished();
  }

  static async addWatchAccount(params: AddWatchAccountParams): Promise<WatchAccountRecord> {
    return unfinished();
  }

  static async detectLedgerAccounts(
    device: LedgerDeviceInfo,
    options?: DetectLedgerAccountsOptions,
  ): Promise<DetectedLedgerAccount[]> {
    return unfinished();
  }

  static async importLedgerAccount(
    params: ImportLedgerAccountParams,
    derived?: LedgerDerivedAccount,
  ): Promise<LedgerAccountRecord> {
    return unfinished();
  }

  static async updateLedgerAccountDevice(
    accountId: string,
    device: LedgerDeviceInfo,
  ): Promise<LedgerAccountRecord> {
    return unfinished();
  }

  static async importAuthAccount(params: ImportAuthAccountParams): Promise<RekeyedAccountRecord> {
    return unfinished();
  }

  static async detectRekeyedAccount(
    params: DetectRekeyedAccountParams,
  ): Promise<RekeyedAccountRecord> {
    return unfinished();
  }

  static async addRemoteSignerAccount(
    params: AddRemoteSignerAccountParams,
  ): Promise<RemoteSignerAccountRecord> {
    return unfinished();
  }

  /** Hands a standard account over to a signer phone: its key is deleted here. */
  static async convertStandardToRemoteSigner(
    accountId: string,
    signerDeviceId: string,
    signerDeviceName?: string,
  ): Promise<RemoteSignerAccountRecord> {
    return unfinished();
  }
}
