import type { LedgerAccountRecord } from '@/services/model/types';

/** A Ledger account with what is known of its device. */
export interface LedgerSigningInfo {
  accountId: string;
  address: string;
  deviceId: string;
  deviceName?: string;
  derivationIndex: number;
  derivationPath: string;
  isDeviceConnected: boolean;
  /** Connected, remembered or discovered. Any connected one may be it, under another id. */
  isDeviceAvailable: boolean;
  requiresConnection: true;
  transportType?: 'ble' | 'usb';
  lastDeviceConnection?: string;
}

/** Loads the transport only when there is a Ledger account to ask about. */
export async function getLedgerSigningDetails(
  account: LedgerAccountRecord,
): Promise<LedgerSigningInfo> {
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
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
