import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import { LedgerAccountError } from '@/services/model/errors';
import { requireIndex } from './ledgerAccounts';
import { ensureLedgerAssociation, requireDevice } from './ledgerAssociation';
import { canAddKeyTo, ownAccount } from '@/services/model/ownAccount';
import type { DetectLedgerAccountsOptions } from '@/services/accounts/params';
import { AccountType, type DetectedLedgerAccount, type WalletRecord } from '@/services/model/types';
import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';

/** Derives a range of the device's accounts, and marks those that are already in the wallet. */
export async function detectLedgerAccounts(
  device: LedgerDeviceInfo,
  options: DetectLedgerAccountsOptions = {},
): Promise<DetectedLedgerAccount[]> {
  const { startIndex = 0, count = 5, deviceId = device?.id, displayFirst, onDerived } = options;
  requireDevice(device);
  if (deviceId !== device.id) {
    throw new LedgerAccountError(
      'Provided device identifiers do not match',
      'LEDGER_DEVICE_MISMATCH',
    );
  }
  requireIndex(startIndex, 'startIndex must be a non-negative integer');
  if (!Number.isInteger(count) || count <= 0) {
    throw new LedgerAccountError(
      'count must be a positive integer',
      'LEDGER_INVALID_DERIVATION_COUNT',
    );
  }

  await connect(device);
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  // Report the first address before the device shows it, so that the user can compare them
  if (displayFirst) onDerived?.(await ledgerAlgorandService.deriveAccount(startIndex));
  const derived = await ledgerAlgorandService.deriveAccounts(startIndex, count, {
    displayFirst,
    onDerived,
  });
  // Read the wallet only now, as deriving takes seconds
  const wallet = await readWallet();
  const rows: DetectedLedgerAccount[] = [];
  for (const account of derived) rows.push(await describe(account, wallet, device));
  return rows;
}

async function connect({ id, type }: LedgerDeviceInfo): Promise<void> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  if (transport.getConnectedDevice()?.id !== id) {
    await transport.connect(id, { transportType: type });
  }
}

async function describe(
  { derivationIndex, derivationPath, address, publicKey }: LedgerDerivedAccount,
  wallet: WalletRecord | null,
  device: LedgerDeviceInfo,
): Promise<DetectedLedgerAccount> {
  const known = accountAt(wallet, address);
  if (known && ownAccount(known).type === AccountType.LEDGER) {
    // The same Ledger has different ids over Bluetooth and USB, so the current one is stored
    await ensureLedgerAssociation(known.id, device);
  }
  return {
    derivationIndex,
    derivationPath,
    address,
    publicKey,
    existsInWallet: !canAddKeyTo(known),
    accountId: known?.id,
    accountLabel: known?.label,
  };
}
