import { LedgerAccountError, LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { updateLedgerAccountDevice } from '@/services/accounts/ledger/ledgerAssociation';
import type { LedgerAccountRecord } from '@/services/model/types';

const WAIT_MS = 15_000;

/** Resolves once the account's device is connected and its Algorand app answers. */
export async function ensureLedgerDeviceReady(account: LedgerAccountRecord): Promise<void> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  const connected = () => {
    const device = transport.getConnectedDevice();
    return device?.id === account.deviceId ? device : undefined;
  };
  if (!connected()) await connect(account.deviceId);
  const device = connected();
  if (!device) {
    throw new LedgerDeviceNotConnectedError(
      'Unable to connect to the Ledger device. Ensure it is unlocked and the Algorand app is open.',
    );
  }
  await updateLedgerAccountDevice(account.id, device);
  await verifyApp();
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

async function connect(deviceId: string): Promise<void> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  await transport.initialize();
  const known = transport.getDevices().find(({ id }) => id === deviceId);
  const device = known?.connected ? known : await transport.waitForDevice(deviceId, WAIT_MS);
  if (!device) {
    throw new LedgerDeviceNotConnectedError(
      known
        ? 'Ledger device is not available. Ensure it is powered on, unlocked, and the Algorand app is open.'
        : 'Ledger device not found. Please power on your Ledger and open the Algorand app.',
    );
  }
  await transport.connect(device.id, { transportType: device.type });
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
