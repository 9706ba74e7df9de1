/*
 * Keeps the device fields of Ledger accounts in the wallet record up to date. Reading an account
 * refreshes them if its device is connected, and the other entry points do so for a device that
 * the caller passes. Each path ends in `withDevice`, which hands back the same object if nothing
 * has to change. That identity must survive up to `updateAccountMetadata`, as it is the sign that
 * there is nothing to write.
 */
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { updateAccountMetadata } from '@/services/accounts/accountList';
import { LedgerAccountError } from '@/services/model/errors';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord, type LedgerAccountRecord } from '@/services/model/types';
import { accountWithId } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';

/**
 * Without this limit, each read of an account with a connected Ledger would write the wallet
 * record.
 */
const UPDATE_INTERVAL_MS = 60_000;

/** Returns the stored account. If its Ledger is connected, the name and the time of the connection are updated. */
export async function getAccount(accountId: string): Promise<AccountRecord> {
  const wallet = await readWallet();
  if (!wallet) throw new Error('No wallet found');
  const account = accountWithId(wallet, accountId);
  const own = ownAccount(account);
  if (own.type !== AccountType.LEDGER) return account;

  const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
  const device = ledgerTransportService.getConnectedDevice();
  return device?.id === own.deviceId ? ensureLedgerAssociation(accountId, device) : account;
}

/** Stores on which device the key of a Ledger account is. */
export async function updateLedgerAccountDevice(
  accountId: string,
  device: LedgerDeviceInfo,
): Promise<LedgerAccountRecord> {
  requireDevice(device);
  // An account without a Ledger key passes through the update unchanged, so its type can be
  // checked afterwards without anything having been altered.
  const account = ownAccount(await ensureLedgerAssociation(accountId, device));
  if (account.type !== AccountType.LEDGER) {
    throw new LedgerAccountError(
      'Account is not a Ledger-controlled account',
      'LEDGER_ACCOUNT_TYPE_MISMATCH',
    );
  }
  return account;
}

export function requireDevice(device: LedgerDeviceInfo): void {
  if (!device?.id) {
    throw new LedgerAccountError('Ledger device information is required', 'LEDGER_DEVICE_REQUIRED');
  }
}

/** Writes nothing if the same device was already stored within the last minute. */
export function ensureLedgerAssociation(
  accountId: string,
  device: LedgerDeviceInfo,
): Promise<AccountRecord> {
  return updateAccountMetadata(accountId, (account) => {
    if (account.type === AccountType.LEDGER) return withDevice(account, device);
    // A rekeyed account has the data of its own key in `ownKind`, so the device fields are updated
    // there and its other fields stay as they are.
    if (account.type !== AccountType.REKEYED || account.ownKind?.type !== AccountType.LEDGER) {
      return account;
    }
    const ownKind = withDevice(account.ownKind, device);
    // A new outer object would look like a change even if `ownKind` is the same.
    return ownKind === account.ownKind ? account : { ...account, ownKind };
  });
}

type Association = Pick<LedgerAccountRecord, 'deviceId' | 'deviceName' | 'lastDeviceConnection'>;

/**
 * For the same device and name, a stored time 30 seconds old returns the account itself, and one
 * 90 seconds old gets the current time. If only the name differs after 30 seconds, the name is
 * replaced but the time stays.
 */
function withDevice<T extends Association>(account: T, device: LedgerDeviceInfo): T {
  // False for invalid times, as they are NaN
  const isRecent =
    Date.now() - Date.parse(account.lastDeviceConnection ?? '') <= UPDATE_INTERVAL_MS;
  // A device that reports no name doesn't erase the stored one.
  const deviceName = device.name || account.deviceName;
  if (isRecent && device.id === account.deviceId && deviceName === account.deviceName) {
    return account;
  }
  const lastDeviceConnection = isRecent ? account.lastDeviceConnection : new Date().toISOString();
  return { ...account, deviceId: device.id, deviceName, lastDeviceConnection };
}
