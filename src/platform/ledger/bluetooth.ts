import type { Device, State } from 'react-native-ble-plx';

import { hasBluetoothPermission, requestBluetoothPermission } from './bluetoothPermission';
import type { LedgerLink, LedgerObserver, SeenLedger } from './link';
import { startingWatch } from './startingWatch';

/** Without a limit an iPhone tries to reach a switched-off device for ever. */
const OPEN_LIMIT = 12_000;

/** Bluetooth LE on phones. */
export const bluetoothLink: LedgerLink = {
  async authorise() {
    return (await requestBluetoothPermission()) && (await settledState()) !== 'Unauthorized';
  },
  isAuthorised: hasBluetoothPermission,
  isSupported: async () => (await settledState()) !== 'Unsupported',
  watch: (observer) => startingWatch(() => scan(observer), observer),
  openKnown: open,
};

async function open(device: Device | string) {
  const { default: BleTransport } = await import('@ledgerhq/react-native-hw-transport-ble');
  return BleTransport.open(device, OPEN_LIMIT);
}

/** Every caller gets the same one. iPhones ask the user for their consent when it is first made. */
async function getManager() {
  const { BleManager } = await import('react-native-ble-plx');
  return new BleManager();
}

/** What Bluetooth is once the system has told, which on iPhones it does after the user's consent. */
async function settledState(): Promise<`${State}`> {
  const manager = await getManager();
  return new Promise((resolve) => {
    const subscription = manager.onStateChange((state) => {
      if (state === 'Unknown' || state === 'Resetting') return;
      subscription.remove();
      resolve(state);
    }, true);
  });
}

/** The transport library has a scan of its own, but that one first ends every open connection. */
async function scan(observer: LedgerObserver): Promise<() => void> {
  const manager = await getManager();
  const { getBluetoothServiceUuids, getInfosForServiceUuid } = await import('@ledgerhq/devices');
  const describe = (device: Device): SeenLedger => ({
    id: device.id,
    name: device.localName ?? device.name ?? undefined,
    modelId: getInfosForServiceUuid(device.serviceUUIDs?.[0] ?? '')?.deviceModel.id,
    rssi: device.rssi ?? undefined,
    open: () => open(device),
  });
  const start = () =>
    manager.startDeviceScan(getBluetoothServiceUuids(), null, (failure, device) => {
      if (failure) observer.error(failure);
      else if (device) observer.next({ type: 'add', device: describe(device) });
    });
  const subscription = manager.onStateChange((state) => {
    if (state === 'PoweredOn') start().catch(observer.error);
    if (state === 'PoweredOff')
      observer.error(new Error('Bluetooth is off. Switch it on to find your Ledger.'));
  }, true);
  return () => {
    subscription.remove();
    manager.stopDeviceScan().catch(() => undefined); // it had not started
  };
}
