import { LedgerAccountError, LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { updateLedgerAccountDevice } from '@/services/accounts/ledger/ledgerAssociation';
import type { LedgerAccountRecord } from '@/services/model/types';

const WAIT_MS = 15_000;

/** Resolves once a device with the account's key is connected and its Algorand app answers. */
export async function ensureLedgerDeviceReady(account: LedgerAccountRecord): Promise<void> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  if (!(await isConnected(account))) await connect(account);
  const device = transport.getConnectedDevice();
  if (!device) {
    throw new LedgerDeviceNotConnectedError(
      'Unable to connect to the Ledger device. Ensure it is unlocked and the Algorand app is open.',
    );
  }
  // Another one may tell any key as its own: the account follows it once it has signed
  if (device.id === account.deviceId) await updateLedgerAccountDevice(account.id, device);
  await verifyApp();
}

async function isConnected({
  address,
  deviceId,
  derivationIndex,
}: LedgerAccountRecord): Promise<boolean> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  const device = transport.getConnectedDevice();
  if (!device || device.id === deviceId) return device !== null;
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  return ledgerAlgorandService.requireKey(address, derivationIndex, { attempts: 1 }).then(
    () => true,
    () => false,
  );
}

/**
 * Fails unless the account's own Ledger is at hand. One that was reset, or another one of its model, looks
 * the same until it is asked for the key.
 */
export async function requireLedgerKey(account: LedgerAccountRecord): Promise<void> {
  await ensureLedgerDeviceReady(account);
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  await ledgerAlgorandService.requireKey(account.address, account.derivationIndex);
}

async function connect(account: LedgerAccountRecord): Promise<void> {
  const { deviceId, address, derivationIndex } = account;
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  const { watchForOthers } = await import('@/services/ledger/transport/otherLedgers');
  await transport.initialize();
  const known = transport.getDevices().find(({ id }) => id === deviceId);
  const others = watchForOthers(deviceId);
  const own = transport.waitForDevice(deviceId, WAIT_MS);
  const device = await Promise.race([own, others.found]).finally(others.stop);
  if (!device) {
    throw new LedgerDeviceNotConnectedError(
      known
        ? 'Ledger device is not available. Ensure it is powered on, unlocked, and the Algorand app is open.'
        : 'Ledger device not found. Please power on your Ledger and open the Algorand app.',
    );
  }
  await transport.connect(device.id, { transportType: device.type });
  if (device.id === deviceId) return;
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  await ledgerAlgorandService.requireKey(address, derivationIndex);
}

async function verifyApp(): Promise<void> {
  const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
  try {
    await ledgerAlgorandService.verifyApp({ requireAppOpen: true });
  } catch (error) {
    // The device may have been busy with another command; the signature itself will tell
    if (!(error instanceof LedgerAccountError) || error.code !== 'LEDGER_COMMUNICATION_ERROR')
      throw error;
    console.warn('Ledger app check skipped:', error.message);
  }
}
