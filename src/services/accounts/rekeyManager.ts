/*
 * Works out which account of the wallet signs for a rekeyed address and derives account records
 * from that. Updates from the network go through `updateAccountWithRekeyInfo`, which adds, changes
 * or removes the rekey and falls back to the given record on errors. The two `rekeyTo` methods
 * instead build the record for a rekey to a chosen account and reject unsuitable ones. The manager
 * keeps no state of its own, so results depend on the wallet passed in, the key store and the
 * known Ledger devices.
 */
import type { RekeyInfo } from '@/services/network/types';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { LedgerAccountError } from '@/services/model/errors';
import { type LedgerSigningInfo, getLedgerSigningDetails } from './ledger/ledgerDetails';
import {
  findKeyHolder,
  ownAccount,
  rekeyedAccount,
  standardKind,
  watchKind,
  withKind,
} from '@/services/model/ownAccount';
import {
  AccountType,
  type AccountRecord,
  type LedgerAccountRecord,
  type RekeyedAccountRecord,
  type WalletRecord,
} from '@/services/model/types';

export type { LedgerSigningInfo } from './ledger/ledgerDetails';

/** Which account of the wallet signs for a rekeyed account. */
export interface SigningAuthority {
  accountAddress: string;
  /**
   * This can be false while the signing fields below are set: the Ledger account is known, but its
   * device is not available.
   */
  canSign: boolean;
  signingAccountId?: string;
  signingAddress?: string;
  isLedger?: true;
  isRemoteSigner?: true;
  signingDeviceId?: string;
  signingDeviceName?: string;
  /**
   * Signing doesn't depend on this. A device that is available but not connected still gives
   * `canSign: true`.
   */
  deviceConnected?: boolean;
  deviceAvailable?: boolean;
  transportType?: 'ble' | 'usb';
}

/**
 * Updates account records according to the chain's rekey state. It stores nothing itself: pass its results to
 * `updateAccountMetadata`.
 */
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
    const signer = findKeyHolder(wallet, authAddress);
    // A missing signer is a normal result, for example if the account was rekeyed to somebody
    // else's address.
    if (!signer) return { accountAddress, canSign: false };
    const authority = {
      accountAddress,
      canSign: true,
      signingAccountId: signer.id,
      signingAddress: authAddress,
    };
    if (signer.type === AccountType.STANDARD) return authority;
    // The phone's state is not checked, so a paired signer always counts as able to sign.
    if (signer.type === AccountType.REMOTE_SIGNER) {
      return {
        ...authority,
        isRemoteSigner: true,
        signingDeviceId: signer.signerDeviceId,
        signingDeviceName: signer.signerDeviceName,
      };
    }
    // Only Ledger accounts get here. Unlike the other kinds, they need a look at the devices
    // before `canSign` is known.
    const details = await getLedgerSigningDetails(signer);
    return {
      ...authority,
      canSign: details.isDeviceAvailable,
      isLedger: true,
      signingDeviceId: details.deviceId,
      signingDeviceName: details.deviceName,
      deviceConnected: details.isDeviceConnected,
      deviceAvailable: details.isDeviceAvailable,
      transportType: details.transportType,
    };
  }

  /** Returns the record with the rekey state of a network. Never rejects. */
  async updateAccountWithRekeyInfo(
    account: AccountRecord,
    info: RekeyInfo,
    wallet: WalletRecord,
  ): Promise<AccountRecord> {
    try {
      // A rekey without an auth address is treated like no rekey, so a rekeyed record would get
      // its own type back.
      if (info.isRekeyed && info.authAddress) {
        // The `await` is needed: without it, a rejection would bypass the `catch` and reach the
        // caller.
        return await this.withRekey(account, info.authAddress, info.rekeyedAt, wallet);
      }
      return account.type === AccountType.REKEYED ? await withoutRekey(account) : account;
    } catch (error) {
      console.error('Failed to update account with rekey info:', error);
      return account;
    }
  }

  private async withRekey(
    account: AccountRecord,
    authAddress: string,
    time: number | undefined,
    wallet: WalletRecord,
  ): Promise<RekeyedAccountRecord> {
    const { canSign } = await this.checkSigningAuthority(account.address, authAddress, wallet);
    // Compared with undefined so that 0 stays a valid time, 1970-01-01T00:00:00.000Z. A time
    // outside the range of `Date` throws here, and the caller then keeps the old record.
    const rekeyedAt = time === undefined ? undefined : new Date(time).toISOString();
    if (account.type !== AccountType.REKEYED) {
      return rekeyedAccount(account, { authAddress, canSign, rekeyedAt });
    }
    // If all three values match, the same object is returned, so a caller can tell that there is
    // nothing to store.
    const isCurrent =
      account.authAddress === authAddress &&
      account.canSign === canSign &&
      account.rekeyedAt === rekeyedAt;
    // The spread keeps the rest of the record, such as `rekeyedFrom`, when the account moves from
    // one signer to another.
    return isCurrent ? account : { ...account, authAddress, canSign, rekeyedAt };
  }

  /** The account of the wallet that signs for a rekeyed one, unless its key is on a signer phone. */
  findSigningAccount(
    account: RekeyedAccountRecord,
    wallet: WalletRecord,
  ): AccountRecord | undefined {
    // This relies on `canSign` as it was last recorded and does not check a Ledger device again.
    const signer = account.canSign ? findKeyHolder(wallet, account.authAddress) : undefined;
    return signer?.type === AccountType.REMOTE_SIGNER ? undefined : signer;
  }

  /** The record after a rekey to one of the wallet's Ledger accounts. */
  async rekeyToLedger(
    account: AccountRecord,
    target: { id: string },
    wallet: WalletRecord,
  ): Promise<RekeyedAccountRecord> {
    if (account.type === AccountType.LEDGER) {
      throw new LedgerAccountError(
        'Cannot rekey a Ledger account to another Ledger account',
        'LEDGER_INVALID_REKEY_SOURCE',
      );
    }
    // The target's own type counts, so a Ledger account that is itself rekeyed is accepted too.
    const signer = ownAccountWithId(wallet, target.id);
    if (signer?.type !== AccountType.LEDGER) {
      throw new LedgerAccountError(
        'Ledger account not found in wallet',
        'LEDGER_ACCOUNT_NOT_FOUND',
      );
    }
    // An unavailable device doesn't prevent the rekey. The record then says that the wallet can't
    // sign, until a later update finds the device.
    const { isDeviceAvailable } = await getLedgerSigningDetails(signer);
    return rekeyedAccount(account, {
      authAddress: signer.address,
      canSign: isDeviceAvailable,
      rekeyedFrom: rekeySource(account),
    });
  }

  /** The record after a rekey to one of the wallet's remote-signer accounts. */
  async rekeyToAirgap(
    account: AccountRecord,
    target: { id: string },
    wallet: WalletRecord,
  ): Promise<RekeyedAccountRecord> {
    if (account.type === AccountType.REMOTE_SIGNER) {
      throw new Error('Cannot rekey a remote signer account to another remote signer');
    }
    const signer = ownAccountWithId(wallet, target.id);
    if (signer?.type !== AccountType.REMOTE_SIGNER) {
      throw new Error('Airgap signer account not found in wallet');
    }
    // No `rekeyedAt` is passed, as the time isn't known here. A later update with the network's
    // state can add it.
    return rekeyedAccount(account, {
      authAddress: signer.address,
      canSign: true,
      rekeyedFrom: rekeySource(account),
    });
  }

  getLedgerSigningDetails(account: LedgerAccountRecord): Promise<LedgerSigningInfo> {
    return getLedgerSigningDetails(account);
  }
}

/**
 * The record without the rekey. Records of earlier versions may not know about the key, so the key store is checked.
 */
async function withoutRekey(account: RekeyedAccountRecord): Promise<AccountRecord> {
  const own = ownAccount(account);
  // The key store says nothing about these two types, as their keys are on another device.
  // Checking it would turn them into watch accounts.
  if (own.type === AccountType.LEDGER || own.type === AccountType.REMOTE_SIGNER) return own;
  // A rejection is passed on deliberately: `updateAccountWithRekeyInfo` then keeps the rekeyed
  // record, instead of taking the key for missing.
  const secret = await AccountSecureStorage.readSecret(account.id);
  if (secret?.encryptedPrivateKey) {
    // A stored key outweighs the record: an account that is watch by its own kind becomes standard
    // here.
    return own.type === AccountType.STANDARD ? own : withKind(own, standardKind);
  }
  // The reverse case: without a stored key, even an account recorded as standard becomes a watch
  // account.
  return own.type === AccountType.WATCH ? own : withKind(own, watchKind);
}

/**
 * Returns the account as it is without its rekey, so callers can compare its own type. An unknown
 * id gives undefined.
 */
function ownAccountWithId(wallet: WalletRecord, accountId: string) {
  const account = wallet.accounts.find(({ id }) => id === accountId);
  return account && ownAccount(account);
}

function rekeySource(account: AccountRecord): string {
  // An account at A that is rekeyed to B and then to C keeps A as its source. A record without a
  // source falls back to the account's own address.
  return (account.type === AccountType.REKEYED && account.rekeyedFrom) || account.address;
}
