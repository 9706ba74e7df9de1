import type { LedgerAccountRecord } from '@/services/model/types';

/** A Ledger account and the state of its device. */
export interface LedgerSigningInfo {
  accountId: string;
  address: string;
  deviceId: string;
  deviceName?: string;
  derivationIndex: number;
  derivationPath: string;
  isDeviceConnected: boolean;
  /** Whether the device is connected or known. Any connected device counts, as its id may have changed. */
  isDeviceAvailable: boolean;
  requiresConnection: true;
  transportType?: 'ble' | 'usb';
  lastDeviceConnection?: string;
}

/** The transport is loaded on demand, as most users have no Ledger. */
export async function getLedgerSigningDetails(
  account: LedgerAccountRecord,
): Promise<LedgerSigningInfo> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  await transport.loadDevices();
  const connected = transport.getConnectedDevice();
  const isDeviceConnected = connected?.id === account.deviceId;
  const device = isDeviceConnected
    ? connected
    : transport.getDevices().find(({ id }) => id === account.deviceId);
  return {
    accountId: account.id,
    address: account.address,
    deviceId: account.deviceId,
    deviceName: account.deviceName,
    derivationIndex: account.derivationIndex,
    derivationPath: account.derivationPath,
    isDeviceConnected,
    isDeviceAvailable: device !== undefined || connected !== null,
    requiresConnection: true,
    transportType: device?.type,
    lastDeviceConnection: account.lastDeviceConnection,
  };
}
