import type { Device, State } from 'react-native-ble-plx';

import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { hasBluetoothPermission, requestBluetoothPermission } from './bluetoothPermission';
import type { LedgerLink, LedgerDiscoveryObserver, DiscoveredLedger } from './link';
import { watchAfterLoading } from './watchAfterLoading';

/** Without a timeout, iPhones would try forever to connect to a device that is switched off. */
const CONNECT_TIMEOUT = 12_000;
const LOCATION_OFF = 601;
const RETRY_DELAY = 2_000;
/** Android's reason to refuse a scan if five others have started in the last half minute. */
const TOO_MANY_SCANS = /scan throttle/;

export const bluetoothLink: LedgerLink = {
  async authorise() {
    return (await requestBluetoothPermission()) && (await getBluetoothState()) !== 'Unauthorized';
  },
  isAuthorised: hasBluetoothPermission,
  isSupported: async () => (await getBluetoothState()) !== 'Unsupported',
  watch: (observer) => watchAfterLoading(() => scan(observer), observer),
  openKnown: open,
};

async function open(device: Device | string) {
  const { BluetoothRequired } = await import('@ledgerhq/hw-transport/errors');
  // The library would say that the Ledger doesn't respond
  if ((await getBluetoothState()) === 'PoweredOff') throw new BluetoothRequired();
  const { default: BleTransport } = await import('@ledgerhq/react-native-hw-transport-ble');
  return BleTransport.open(device, CONNECT_TIMEOUT);
}

/** `BleManager` is a singleton. iPhones ask the user for permission when it is first created. */
async function getManager() {
  const { BleManager } = await import('react-native-ble-plx');
  return new BleManager();
}

/** Waits until the state is known. On iPhones that is after the user has answered the permission prompt. */
async function getBluetoothState(): Promise<`${State}`> {
  const manager = await getManager();
  return new Promise((resolve) => {
    const subscription = manager.onStateChange((state) => {
      if (state === 'Unknown' || state === 'Resetting') return;
      subscription.remove();
      resolve(state);
    }, true);
  });
}

/** We don't use the transport library's own scan, because it first closes every open connection. */
async function scan(observer: LedgerDiscoveryObserver): Promise<() => void> {
  const manager = await getManager();
  const { BluetoothRequired } = await import('@ledgerhq/hw-transport/errors');
  const { getBluetoothServiceUuids, getInfosForServiceUuid } = await import('@ledgerhq/devices');
  const describe = (device: Device): DiscoveredLedger => ({
    id: device.id,
    name: device.localName ?? device.name ?? undefined,
    modelId: getInfosForServiceUuid(device.serviceUUIDs?.[0] ?? '')?.deviceModel.id,
    rssi: device.rssi ?? undefined,
    open: () => open(device),
  });
  const stop = () => manager.stopDeviceScan().catch(() => undefined); // fails if the scan never started
  const start = () => {
    void stop(); // also removes the listener of an earlier scan
    manager
      .startDeviceScan(getBluetoothServiceUuids(), null, (failure, device) => {
        if (failure?.errorCode === LOCATION_OFF) retryLater();
        else if (TOO_MANY_SCANS.test(`${failure?.reason}`)) retry.start(start, RETRY_DELAY);
        else if (failure) observer.error(failure);
        else if (device) observer.next({ type: 'add', device: describe(device) });
      })
      .catch(observer.error);
  };
  const retry = new RestartableTimer();
  let hasRetried = false;
  /** Android 11 and earlier don't scan while location is off, and don't tell when it is switched on. */
  const retryLater = () => {
    if (!hasRetried)
      observer.error(new Error('Location is off. Switch it on to find your Ledger.'));
    hasRetried = true;
    retry.start(start, RETRY_DELAY);
  };
  const subscription = manager.onStateChange((state) => {
    if (state === 'PoweredOn') start();
    if (state === 'PoweredOff') observer.error(new BluetoothRequired());
  }, true);
  return () => {
    subscription.remove();
    retry.stop();
    void stop();
  };
}
