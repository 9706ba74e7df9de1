import Transport from '@ledgerhq/hw-transport';
import { DisconnectedDevice, TransportStatusError } from '@ledgerhq/hw-transport/errors';

import { crashingStores } from '~/tests/support/crashingStores';
import type { LedgerLink, LedgerDiscoveryObserver } from '@/platform/ledger/link';
import { LedgerTransportService } from './transportService';
import type { LedgerEvents } from '@/services/ledger/types';

/** Simulates the search for devices over Bluetooth or USB, and connections to them. */
class FakeLink implements LedgerLink {
  isAllowed = true;
  permissionRequests = 0;
  observer?: LedgerDiscoveryObserver;
  /** The result of opening a device. By default, the device is off. */
  openTransport: () => Promise<Transport> = () => Promise.reject(new DisconnectedDevice());
  readonly opened: string[] = [];

  isSupported = async () => true;
  openKnown = (id: string) => this.open(id);
  async authorise() {
    this.permissionRequests++;
    return this.isAllowed;
  }
  isAuthorised = async () => this.isAllowed;
  watch(observer: LedgerDiscoveryObserver) {
    this.observer = observer;
    return () => (this.observer = undefined);
  }
  open(id: string) {
    this.opened.push(id);
    return this.openTransport();
  }
  discover(id: string) {
    this.observer?.next({ type: 'add', device: { id, name: id, open: () => this.open(id) } });
  }
}

const DEVICES = 'zun_wallet_ledger_devices_v1';
const storedDevice = (id: string, type: 'ble' | 'usb') =>
  ({ id, name: id, type, lastSeen: new Date().toISOString() }) as const;

let service: LedgerTransportService;
let ble: FakeLink;
let usb: FakeLink;
let stores: ReturnType<typeof crashingStores>;
let events: string[];

beforeEach(async () => {
  jest.useFakeTimers();
  for (const level of ['log', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  stores.app.set(
    DEVICES,
    JSON.stringify([storedDevice('nano', 'ble'), storedDevice('1:2', 'usb')]),
  );
  [ble, usb] = [new FakeLink(), new FakeLink()];
  service = new LedgerTransportService({ ble, usb });
  await service.initialize();
  events = [];
  for (const name of ['connected', 'disconnected', 'error', 'deviceRemoved'] as const)
    service.on(name, (payload: LedgerEvents[typeof name]) =>
      events.push(`${name} ${payload instanceof Error ? payload.message : payload.id}`),
    );
});
afterEach(async () => {
  await service.dispose();
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const advance = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Returns an object that gets the result or the error of the promise when it settles. */
function observe<T>(promise: Promise<T>) {
  const outcome: { result?: T; error?: Error } = {};
  promise.then(
    (result) => (outcome.result = result),
    (error) => (outcome.error = error),
  );
  return outcome;
}

describe('connect', () => {
  test('waits for the end of a cancelled attempt before it connects', async () => {
    const first = observe(service.connect('nano'));
    await advance(3_000);
    service.cancelConnect();
    const second = observe(service.connect('nano'));
    await advance(0);
    expect(first.error?.message).toBe('Connection cancelled');

    const transport = new Transport();
    ble.openTransport = async () => transport;
    await advance(1_500);
    ble.discover('nano');
    await advance(0);
    expect(second.result).toBe(transport);
    expect(service.getConnectedDevice()).toMatchObject({ id: 'nano', connected: true });
  });

  test('closes a connection that opens after it was cancelled', async () => {
    const late = new Transport();
    const close = jest.spyOn(late, 'close');
    let resolveOpen!: (transport: Transport) => void;
    usb.openTransport = () => new Promise((resolve) => (resolveOpen = resolve));
    const first = observe(service.connect('1:2'));
    await advance(0);
    service.cancelConnect();
    const transport = new Transport();
    usb.openTransport = async () => transport;
    const second = observe(service.connect('1:2'));
    await advance(5_000);
    expect(usb.opened).toHaveLength(1);

    resolveOpen(late);
    await advance(1_500);
    expect(close).toHaveBeenCalled();
    expect(first.error?.message).toBe('Connection cancelled');
    expect(second.result).toBe(transport);
    expect(events).toEqual(['connected 1:2']);
  });

  test('retries until the device is plugged in', async () => {
    const connecting = observe(service.connect('1:2'));
    await advance(2_099);
    expect(usb.opened).toHaveLength(1);
    await advance(1);
    expect(usb.opened).toHaveLength(2);
    expect(events).toEqual(Array(2).fill(expect.stringMatching(/^error Your Ledger is not conn/)));
    usb.openTransport = async () => new Transport();
    await advance(2_100);
    expect(connecting.result).toBeDefined();
  });

  // Android reports the same of a Ledger that has forgotten the phone and of one that is switched off
  test.each<[string, Partial<Error & { errorCode: number }>, RegExp]>([
    ['Operation was cancelled', { name: 'BleError', errorCode: 2 }, /unlock it.*remove the Ledger/],
    ['Operation timed out', { name: 'BleError', errorCode: 3 }, /unlock it.*remove the Ledger/],
    ['DisconnectedDevice', { name: 'DisconnectedDevice' }, /unlock it.*remove the Ledger/],
    ['BleError: 1 notify change failed', { name: 'PairingFailed' }, /Confirm.*remove the Ledger/],
    ['PeerRemovedPairing', { name: 'PeerRemovedPairing' }, /no longer knows.*remove the Ledger/],
    ['BluetoothRequired', { name: 'BluetoothRequired' }, /Bluetooth is off/],
  ])('explains the Bluetooth error "%s"', async (message, properties, text) => {
    ble.openTransport = () => Promise.reject(Object.assign(new Error(message), properties));
    const connecting = observe(service.connect('nano'));
    await advance(0);
    ble.discover('nano');
    await advance(0);
    expect(events).toEqual([expect.stringMatching(text)]);
    ble.openTransport = async () => new Transport();
    await advance(2_100);
    expect(connecting.result).toBeDefined();
  });

  test.each([
    "Attempt to invoke virtual method 'java.lang.String android.hardware.usb.UsbDevice.getDeviceName()' on a null object reference",
    'device /dev/bus/usb/001/002 does not exist or is restricted',
  ])('explains the USB error "%s"', async (message) => {
    usb.openTransport = () => Promise.reject(new Error(message));
    const connecting = observe(service.connect('1:2'));
    await advance(0);
    expect(events).toEqual(['error Your Ledger is not connected. Connect and unlock it.']);
    usb.openTransport = async () => new Transport();
    await advance(2_100);
    expect(connecting.result).toBeDefined();
  });

  test('rejects if a permission is denied', async () => {
    const denied = new Error('Permission denied by user for device');
    usb.openTransport = () => Promise.reject(Object.assign(denied, { name: 'DisconnectedDevice' }));
    await expect(service.connect('1:2')).rejects.toThrow('connect again and allow it');
    ble.isAllowed = false;
    await expect(service.connect('nano')).rejects.toThrow('Bluetooth permissions are required');
  });

  test('returns the existing connection, unless a reconnect or another device is requested', async () => {
    ble.openTransport = usb.openTransport = async () => new Transport();
    const first = await service.connect('1:2');
    expect(await service.connect('1:2')).toBe(first);
    expect(events).toEqual(['connected 1:2']);
    expect(await service.reconnect()).not.toBe(first);
    const other = service.connect('nano');
    await advance(0);
    ble.discover('nano');
    await other;
    expect(events.slice(1)).toEqual([
      'disconnected 1:2',
      'connected 1:2',
      'disconnected 1:2',
      'connected nano',
    ]);
  });

  test('continues until the last caller has cancelled', async () => {
    const [one, other] = [new AbortController(), new AbortController()];
    const first = observe(service.connect('1:2', { signal: one.signal }));
    const second = observe(service.connect('1:2', { signal: other.signal }));
    one.abort();
    await advance(2_100);
    expect([first, second]).toEqual([{ error: new Error('Connection cancelled') }, {}]);
    expect(usb.opened).toHaveLength(2);
    other.abort();
    await advance(10_000);
    expect(second.error?.message).toBe('Connection cancelled');
    expect(usb.opened).toHaveLength(2);
  });

  test('shares one attempt per device, which is cancelled some time after a request for another device', async () => {
    const both = [observe(service.connect('1:2')), observe(service.connect('1:2'))];
    usb.openTransport = () => Promise.reject(new DisconnectedDevice());
    const other = observe(service.connect('nano', { timeoutMs: 3_000 }));
    await advance(2_000 + 1_500);
    expect(both.map(({ error }) => error?.message)).toEqual(Array(2).fill('Connection cancelled'));
    ble.openTransport = async () => new Transport();
    ble.discover('nano');
    await advance(0);
    expect(other.result).toBeDefined();
  });
});

test('stored devices are known before the service is initialized, and are loaded once', async () => {
  const uninitialized = new LedgerTransportService({ ble, usb });
  await uninitialized.loadDevices();
  expect(uninitialized.getDevices()).toMatchObject([{ id: 'nano' }, { id: '1:2' }]);

  await service.startDiscovery();
  usb.discover('1:2');
  usb.observer!.next({ type: 'remove', id: '1:2' });
  await service.loadDevices();
  expect(service.getDevices()).toMatchObject([{ id: 'nano' }]);
});

describe('the connection', () => {
  let transport: Transport;
  beforeEach(async () => {
    transport = new Transport();
    usb.openTransport = async () => transport;
    await service.connect('1:2');
    events = [];
  });

  test.each<[string, Error | undefined, boolean]>([
    ['a locked device', new TransportStatusError(0x5515), true],
    ['a busy device', undefined, true],
    ['a disconnected device', new DisconnectedDevice(), false],
  ])('after the health check of %s', async (_, failure, isKept) => {
    transport.exchange = () => (failure ? Promise.reject(failure) : new Promise(() => undefined));
    await advance(15_000 + 5_000);
    expect(service.getTransport()).toBe(isKept ? transport : null);
    expect(events.at(-1)).toBe(isKept ? undefined : 'disconnected 1:2');
  });

  test('ends when the transport disconnects or the device is removed', async () => {
    transport.emit('disconnect');
    expect(events).toEqual(['disconnected 1:2']);
    const next = (transport = new Transport());
    await service.connect('1:2');
    expect(service.getTransport()).toBe(next);

    await service.startDiscovery();
    usb.observer?.next({ type: 'remove', id: '1:2' });
    expect(events.slice(2)).toEqual(['deviceRemoved 1:2']);
    expect(service.getTransport()).toBeNull();
  });
});

describe('the search', () => {
  test('starts after a denied permission was granted in the system’s settings', async () => {
    ble.isAllowed = false;
    await service.startDiscovery({ usb: false });
    await service.retryIfAllowed();
    expect(ble.permissionRequests).toBe(1); // another prompt would send the app to the background again
    ble.isAllowed = true;
    await service.retryIfAllowed();
    await service.startDiscovery({ usb: false });
    expect(ble.observer).toBeDefined();
  });

  test('runs until all users have stopped it, and requests the permission once', async () => {
    ble.isAllowed = false;
    await service.startDiscovery({ usb: false });
    await service.startDiscovery({ usb: false });
    expect(ble.permissionRequests).toBe(1);
    expect(events).toEqual(['error Bluetooth permissions are required for Ledger discovery']);

    service.stopDiscovery();
    service.stopDiscovery();
    ble.isAllowed = true;
    await service.startDiscovery();
    await service.startDiscovery();
    service.stopDiscovery();
    expect(ble.observer).toBeDefined();
    service.stopDiscovery();
    expect([ble.observer, usb.observer]).toEqual([undefined, undefined]);
  });

  test('ends if it is stopped before it has started', async () => {
    const starting = service.startDiscovery();
    service.stopDiscovery();
    await starting;
    expect([ble.observer, usb.observer]).toEqual([undefined, undefined]);
  });

  test('waits until a stored Bluetooth device is found, but not for a USB device', async () => {
    await expect(service.waitForDevice('1:2')).resolves.toMatchObject({ id: '1:2' });
    const waits = [observe(service.waitForDevice('nano')), observe(service.waitForDevice('other'))];
    await advance(14_000);
    expect(waits).toEqual([{}, {}]);
    ble.discover('nano');
    await advance(1_000);
    expect(waits).toEqual([{ result: expect.objectContaining({ id: 'nano' }) }, { result: null }]);
    expect(ble.observer).toBeUndefined();
  });

  test('debounces the writes of a device that is reported many times', async () => {
    await service.startDiscovery();
    const write = jest.spyOn(stores.app, 'set');
    for (let i = 0; i < 10; i++) {
      ble.discover('new');
      await advance(100);
    }
    expect(write).not.toHaveBeenCalled();
    await advance(1_000);
    expect(write).toHaveBeenCalledTimes(1);
    const ids = JSON.parse(stores.app.get(DEVICES)!).map(({ id }: { id: string }) => id);
    expect(ids).toEqual(['nano', '1:2', 'new']);
  });
});
