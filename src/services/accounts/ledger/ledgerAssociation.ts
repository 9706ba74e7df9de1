import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { updateAccountMetadata } from '@/services/accounts/accountList';
import { LedgerAccountError } from '@/services/model/errors';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord, type LedgerAccountRecord } from '@/services/model/types';
import { accountWithId } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';

const FRESH_MS = 60_000;

/** The stored account; one of a connected Ledger also remembers when and as what its device was seen. */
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

/** Notes the device on an account whose key it holds. */
export async function updateLedgerAccountDevice(
  accountId: string,
  device: LedgerDeviceInfo,
): Promise<LedgerAccountRecord> {
  requireDevice(device);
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

/** Writes only when the device is another one or was last noted more than a minute ago. */
export function ensureLedgerAssociation(
  accountId: string,
  device: LedgerDeviceInfo,
): Promise<AccountRecord> {
  return updateAccountMetadata(accountId, (account) => {
    if (account.type === AccountType.LEDGER) return associated(account, device);
    if (account.type !== AccountType.REKEYED || account.ownKind?.type !== AccountType.LEDGER) {
      return account;
    }
    const ownKind = associated(account.ownKind, device);
    return ownKind === account.ownKind ? account : { ...account, ownKind };
  });
}

type Association = Pick<LedgerAccountRecord, 'deviceId' | 'deviceName' | 'lastDeviceConnection'>;

function associated<T extends Association>(account: T, device: LedgerDeviceInfo): T {
  // An unreadable time gives NaN and counts as old
  const isFresh = Date.now() - Date.parse(account.lastDeviceConnection ?? '') <= FRESH_MS;
  const deviceName = device.name || account.deviceName;
  if (isFresh && device.id === account.deviceId && deviceName === account.deviceName) {
    return account;
  }
  const lastDeviceConnection = isFresh ? account.lastDeviceConnection : new Date().toISOString();
  return { ...account, deviceId: device.id, deviceName, lastDeviceConnection };
}
