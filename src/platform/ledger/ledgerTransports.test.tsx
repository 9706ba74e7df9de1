import { waitFor } from '@testing-library/react-native';
import { DeviceEventEmitter, NativeModules, PermissionsAndroid, Platform } from 'react-native';

import { SimulatedLedger } from '~/devnet/ledger/SimulatedLedger';
import { bluetoothLink } from './bluetooth';
import type { LedgerDiscoveryEvent } from './link';
import { usbLink } from './usb';

const nano = {
  id: 'DE:AD',
  localName: 'Nano X 1234',
  rssi: -60,
  serviceUUIDs: ['13d63400-2c97-0004-0000-4c6564676572'],
};

/** The native module of Android's Bluetooth. A scan that can't start is reported like one that has ended. */
const bluetooth = {
  ScanEvent: 'ScanEvent',
  StateChangeEvent: 'StateChangeEvent',
  current: 'PoweredOn',
  refusal: undefined as object | undefined,
  isScanning: false,
  scanCount: 0,
  createClient() {},
  addListener() {},
  removeListeners() {},
  state: async () => bluetooth.current,
  change(state: string) {
    bluetooth.current = state;
    DeviceEventEmitter.emit('StateChangeEvent', state);
  },
  async startDeviceScan() {
    bluetooth.scanCount++;
    const { refusal } = bluetooth;
    bluetooth.isScanning = !refusal;
    DeviceEventEmitter.emit('ScanEvent', refusal ? [JSON.stringify(refusal), null] : [null, nano]);
  },
  stopDeviceScan: async () => void (bluetooth.isScanning = false),
  devices: async () => [nano],
  isDeviceConnected: async () => false,
  /** What Android reports when the time is over, and when a Ledger that has forgotten the phone hangs up. */
  async connectToDevice(deviceID: string) {
    const isOn = bluetooth.current === 'PoweredOn';
    throw new Error(JSON.stringify(isOn ? { errorCode: 2 } : { errorCode: 201, deviceID }));
  },
};
NativeModules.BlePlx = bluetooth;

afterEach(() => {
  jest.restoreAllMocks();
  bluetooth.current = 'PoweredOn';
  bluetooth.scanCount = 0;
});

function watch(link: typeof usbLink) {
  const reports: LedgerDiscoveryEvent[] = [];
  const error = jest.fn();
  const next = (report: LedgerDiscoveryEvent) => reports.push(report);
  return { reports, error, stop: link.watch({ next, error, complete: jest.fn() }) };
}

describe('Bluetooth', () => {
  const CANCELLED = { name: 'BleError', message: 'Operation was cancelled' };
  const { BLUETOOTH_SCAN, BLUETOOTH_CONNECT, ACCESS_FINE_LOCATION } =
    PermissionsAndroid.PERMISSIONS;
  const { GRANTED, DENIED } = PermissionsAndroid.RESULTS;

  test.each<[string, number | string, string[] | undefined]>([
    ['android', 36, [BLUETOOTH_SCAN, BLUETOOTH_CONNECT]],
    ['android', 31, [BLUETOOTH_SCAN, BLUETOOTH_CONNECT]],
    ['android', 30, [ACCESS_FINE_LOCATION]],
    ['ios', '17.5', undefined],
  ])('on %s %s asks for the permissions that this version needs', async (os, version, wanted) => {
    jest.replaceProperty(Platform, 'OS', os as never);
    jest.spyOn(Platform, 'Version', 'get').mockReturnValue(version as never);
    const request = jest.spyOn(PermissionsAndroid, 'requestMultiple');
    const answer = (last: string) =>
      request.mockImplementationOnce(
        async (asked) =>
          Object.fromEntries(
            asked.map((name, i) => [name, i === asked.length - 1 ? last : GRANTED]),
          ) as never,
      );
    answer(GRANTED);
    expect(await bluetoothLink.authorise!()).toBe(true);
    expect(request.mock.calls[0]?.[0]).toEqual(wanted);
    answer(DENIED);
    expect(await bluetoothLink.authorise!()).toBe(wanted === undefined);
  });

  test('reports the devices that a scan finds, and that Bluetooth is off, also when they are opened', async () => {
    const { reports, stop } = watch(bluetoothLink);
    await waitFor(() => expect(reports).toHaveLength(1));
    expect(reports[0]).toMatchObject({
      type: 'add',
      device: { id: 'DE:AD', name: 'Nano X 1234', modelId: 'nanoX', rssi: -60 },
    });
    stop();
    await waitFor(() => expect(bluetooth.isScanning).toBe(false));

    bluetooth.change('PoweredOff');
    const isOff = { name: 'BluetoothRequired' };
    const { error, stop: stopWaiting } = watch(bluetoothLink);
    await waitFor(() => expect(error).toHaveBeenCalledWith(expect.objectContaining(isOff)));
    stopWaiting();
    const { device } = reports[0] as Exclude<LedgerDiscoveryEvent, { type: 'remove' }>;
    await expect(device.open()).rejects.toMatchObject(isOff);
    await expect(bluetoothLink.openKnown(device.id)).rejects.toMatchObject(isOff);

    bluetooth.change('Resetting'); // what Android says while it is being switched on
    const opening = device.open();
    setImmediate(() => bluetooth.change('PoweredOn'));
    await expect(opening).rejects.toMatchObject(CANCELLED);
  });

  test('a Ledger that has forgotten the phone can’t be opened', async () => {
    await expect(bluetoothLink.openKnown('DE:AD')).rejects.toMatchObject(CANCELLED);
  });

  const throttle = 'Undocumented scan throttle (code 2147483646), suggested retry date is …';
  test.each([
    ['location is switched on, which Android 11 and earlier need', { errorCode: 601 }, [/is off/]],
    ['Android allows another one', { errorCode: 600, reason: throttle }, []],
  ])('goes on with the scan when %s', async (_, refusal, messages) => {
    bluetooth.refusal = refusal;
    const { error, reports, stop } = watch(bluetoothLink);
    await waitFor(() => expect(bluetooth.scanCount).toBe(2));
    bluetooth.refusal = undefined;
    await waitFor(() => expect(reports).toHaveLength(1));
    stop();
    await waitFor(() => expect(bluetooth.isScanning).toBe(false));
    DeviceEventEmitter.emit('ScanEvent', [null, nano]);
    expect(reports).toHaveLength(1);
    expect(error.mock.calls.map(([{ message }]) => message)).toEqual(
      messages.map((text) => expect.stringMatching(text)),
    );
  });
});

test('a Ledger on USB is found, opened and answers', async () => {
  const ledger = new SimulatedLedger();
  const nano = { vendorId: 11415, productId: 20497 };
  NativeModules.HID = {
    getDeviceList: async () => [nano, { vendorId: 1, productId: 2 }],
    openDevice: async () => ({ id: 7 }),
    exchange: async (_id: number, command: string) =>
      Buffer.from(await ledger.exchange(Buffer.from(command, 'hex'))).toString('hex'),
  };
  const { reports, stop } = watch(usbLink);
  await waitFor(() => expect(reports).toHaveLength(1));
  DeviceEventEmitter.emit('onDeviceDisconnect', nano);
  expect(reports).toMatchObject([
    { type: 'add', device: { ...nano, id: '11415:20497', name: 'Ledger Nano S Plus' } },
    { type: 'remove', id: '11415:20497' },
  ]);
  stop();

  const transport = await usbLink.openKnown('11415:20497');
  expect((await transport.send(0xb0, 0x01, 0, 0)).toString('latin1')).toContain('Algorand');
  await expect(usbLink.openKnown('DE:AD')).rejects.toThrow('USB descriptor missing');
});
