/*
 * Puts an account whose key is on a Ledger into the wallet record. An import checks its parameters
 * and that the named device is the connected one, takes the address from the caller or the device,
 * and then writes the record inside one `changeWallet` call. The index check is exported, as the
 * scan applies the same rule to its start index.
 */
import { errorMessage } from '@/utils/errors/errorMessage';
import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import {
  AccountExistsError,
  LedgerAccountError,
  LedgerDeviceNotConnectedError,
} from '@/services/model/errors';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import type { ImportLedgerAccountParams } from '@/services/accounts/params';
import { withOwnKind } from '@/services/model/ownAccount';
import { AccountType, type LedgerAccountRecord } from '@/services/model/types';
import {
  accountAt,
  countAccounts,
  assertCanAddKeyTo,
  withAccount,
  withReplaced,
} from '@/services/accounts/record/walletAccounts';
import { changeWallet } from '@/services/accounts/record/walletRecord';

/** Adds an account of the connected device. Without `derived`, the device derives its address. */
export async function importLedgerAccount(
  params: ImportLedgerAccountParams,
  derived?: LedgerDerivedAccount,
): Promise<LedgerAccountRecord> {
  if (!params.deviceId?.trim()) {
    throw new LedgerAccountError(
      'Ledger device identifier is required',
      'LEDGER_DEVICE_ID_REQUIRED',
    );
  }
  requireIndex(params.derivationIndex, 'Derivation index must be a non-negative integer');
  const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
  const device = ledgerTransportService.getConnectedDevice();
  // Without a connected device the left side is undefined, which never equals the checked id, so
  // that case ends here too. The error is thrown before the `try`, so it reaches the caller with
  // its own class.
  if (device?.id !== params.deviceId) {
    throw new LedgerDeviceNotConnectedError('Specified Ledger device is not currently connected');
  }
  try {
    const account = derived ?? (await deriveAccount(params.derivationIndex));
    // Compared before anything is stored, so a mismatch leaves the wallet as it was.
    if (params.derivationPath && params.derivationPath !== account.derivationPath) {
      throw new LedgerAccountError(
        'Provided derivation path does not match Ledger device output',
        'LEDGER_DERIVATION_MISMATCH',
      );
    }
    // The `await` matters: without it, a rejected write would bypass the `catch` below.
    return await addLedgerAccount(params, account, device);
  } catch (cause) {
    // These two already say what is wrong, and callers can tell them apart by class. Everything
    // else is wrapped, with the original error kept as the cause.
    if (cause instanceof AccountExistsError || cause instanceof LedgerAccountError) throw cause;
    throw new LedgerAccountError(
      `Failed to import Ledger account: ${errorMessage(cause)}`,
      undefined,
      { cause },
    );
  }
}

/**
 * Accepts 0, 1, 2 and so on. Values such as -1, 1.5 and NaN throw.
 */
export function requireIndex(index: number, message: string): void {
  if (!Number.isInteger(index) || index < 0) {
    throw new LedgerAccountError(message, 'LEDGER_INVALID_DERIVATION_INDEX');
  }
}

async function deriveAccount(index: number): Promise<LedgerDerivedAccount> {
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  return ledgerAlgorandService.deriveAccount(index, { displayOnDevice: false });
}

function addLedgerAccount(
  { deviceId, deviceName, label, color }: ImportLedgerAccountParams,
  { address, derivationIndex, derivationPath }: LedgerDerivedAccount,
  device: LedgerDeviceInfo,
): Promise<LedgerAccountRecord> {
  return changeWallet(async (wallet, store) => {
    const known = accountAt(wallet, address);
    assertCanAddKeyTo(known);
    // Used only if both the label and the device name are empty: with two Ledger accounts counted,
    // the new one becomes "Ledger Account 3".
    const number = countAccounts(wallet, AccountType.LEDGER) + 1;
    const fields = newAccountFields(
      address,
      label || deviceName || `Ledger Account ${number}`,
      color,
    );
    const kind = {
      type: AccountType.LEDGER,
      deviceId,
      deviceName: deviceName ?? device.name,
      derivationIndex,
      derivationPath,
      lastDeviceConnection: fields.createdAt,
    };
    const account: LedgerAccountRecord = { ...fields, ...kind };
    if (!wallet || !known) {
      await store(withAccount(wallet, account));
      return account;
    }
    // The wallet already has this address, so its entry is replaced instead of a second one being
    // added. It keeps its id and creation time, so that whatever refers to the account by id still
    // finds it.
    const { id, createdAt } = known;
    await store(withReplaced(wallet, withOwnKind({ ...known, label: account.label }, kind)));
    return { ...account, id, createdAt };
  });
}
