import Transport from '@ledgerhq/hw-transport';
import { DisconnectedDevice, TransportStatusError } from '@ledgerhq/hw-transport/errors';

import { crashingStores } from '~/tests/support/crashingStores';
import type { LedgerLink, LedgerDiscoveryObserver } from '@/platform/ledger/link';
import { LedgerTransportService } from './transportService';
import type { LedgerEvents } from '@/services/ledger/types';

/** One way to devices, in the hand of the test. */
class FakeLink implements LedgerLink {
  isAllowed = true;
  permissionRequests = 0;
  observer?: LedgerDiscoveryObserver;
  /** What an open gives; a device that is off when absent. */
  answer: () => Promise<Transport> = () => Promise.reject(new DisconnectedDevice());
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
    return this.answer();
  }
  see(id: string) {
    this.observer?.next({ type: 'add', device: { id, name: id, open: () => this.open(id) } });
  }
}

const DEVICES = 'zun_wallet_ledger_devices_v1';
const remembered = (id: string, type: 'ble' | 'usb') =>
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
  stores.app.set(DEVICES, JSON.stringify([remembered('nano', 'ble'), remembered('1:2', 'usb')]));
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

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** The outcome so far of something that is under way. */
function follow<T>(work: Promise<T>) {
  const followed: { result?: T; error?: Error } = {};
  work.then(
    (result) => (followed.result = result),
    (error) => (followed.error = error),
  );
  return followed;
}

describe('a connect', () => {
  test('after a cancelled one waits until that has given up, and then connects', async () => {
    const first = follow(service.connect('nano'));
    await pass(3_000);
    service.cancelConnect();
    const second = follow(service.connect('nano'));
    await pass(0);
    expect(first.error?.message).toBe('Connection cancelled');

    const transport = new Transport();
    ble.answer = async () => transport;
    await pass(1_500);
    ble.see('nano');
    await pass(0);
    expect(second.result).toBe(transport);
    expect(service.getConnectedDevice()).toMatchObject({ id: 'nano', connected: true });
  });

  test('that was cancelled while the device answered closes the late connection', async () => {
    const late = new Transport();
    const close = jest.spyOn(late, 'close');
    let answer!: (transport: Transport) => void;
    usb.answer = () => new Promise((resolve) => (answer = resolve));
    const first = follow(service.connect('1:2'));
    await pass(0);
    service.cancelConnect();
    const transport = new Transport();
    usb.answer = async () => transport;
    const second = follow(service.connect('1:2'));
    await pass(5_000);
    expect(usb.opened).toHaveLength(1);

    answer(late);
    await pass(1_500);
    expect(close).toHaveBeenCalled();
    expect(first.error?.message).toBe('Connection cancelled');
    expect(second.result).toBe(transport);
    expect(events).toEqual(['connected 1:2']);
  });

  test('tries an unplugged device again until it is there', async () => {
    const connecting = follow(service.connect('1:2'));
    await pass(2_099);
    expect(usb.opened).toHaveLength(1);
    await pass(1);
    expect(usb.opened).toHaveLength(2);
    expect(events).toEqual(Array(2).fill(expect.stringMatching(/^error Your Ledger is not conn/)));
    usb.answer = async () => new Transport();
    await pass(2_100);
    expect(connecting.result).toBeDefined();
  });

  test('ends when the user does not permit it', async () => {
    usb.answer = () => Promise.reject(new Error('Permission denied by user for device'));
    await expect(service.connect('1:2')).rejects.toThrow('Permission denied');
    ble.isAllowed = false;
    await expect(service.connect('nano')).rejects.toThrow('Bluetooth permissions are required');
  });

  test('gives what is connected, opens it anew only on demand, and leaves it for another', async () => {
    ble.answer = usb.answer = async () => new Transport();
    const first = await service.connect('1:2');
    expect(await service.connect('1:2')).toBe(first);
    expect(events).toEqual(['connected 1:2']);
    expect(await service.reconnect()).not.toBe(first);
    const other = service.connect('nano');
    await pass(0);
    ble.see('nano');
    await other;
    expect(events.slice(1)).toEqual([
      'disconnected 1:2',
      'connected 1:2',
      'disconnected 1:2',
      'connected nano',
    ]);
  });

  test('goes on until the last of those who wait for it has left', async () => {
    const [one, other] = [new AbortController(), new AbortController()];
    const first = follow(service.connect('1:2', { signal: one.signal }));
    const second = follow(service.connect('1:2', { signal: other.signal }));
    one.abort();
    await pass(2_100);
    expect([first, second]).toEqual([{ error: new Error('Connection cancelled') }, {}]);
    expect(usb.opened).toHaveLength(2);
    other.abort();
    await pass(10_000);
    expect(second.error?.message).toBe('Connection cancelled');
    expect(usb.opened).toHaveLength(2);
  });

  test('is shared by all who want the same device, and gives way to another one in the end', async () => {
    const both = [follow(service.connect('1:2')), follow(service.connect('1:2'))];
    usb.answer = () => Promise.reject(new DisconnectedDevice());
    const other = follow(service.connect('nano', { timeoutMs: 3_000 }));
    await pass(2_000 + 1_500);
    expect(both.map(({ error }) => error?.message)).toEqual(Array(2).fill('Connection cancelled'));
    ble.answer = async () => new Transport();
    ble.see('nano');
    await pass(0);
    expect(other.result).toBeDefined();
  });
});

describe('the connection', () => {
  let transport: Transport;
  beforeEach(async () => {
    transport = new Transport();
    usb.answer = async () => transport;
    await service.connect('1:2');
    events = [];
  });

  test.each<[string, Error | undefined, boolean]>([
    ['a locked device', new TransportStatusError(0x5515), true],
    ['a busy device', undefined, true],
    ['a device that is gone', new DisconnectedDevice(), false],
  ])('after the health check of %s', async (_, failure, isKept) => {
    transport.exchange = () => (failure ? Promise.reject(failure) : new Promise(() => undefined));
    await pass(15_000 + 5_000);
    expect(service.getTransport()).toBe(isKept ? transport : null);
    expect(events.at(-1)).toBe(isKept ? undefined : 'disconnected 1:2');
  });

  test('ends with its transport, and with the device', async () => {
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
  test('begins when the refused permission was granted in the system’s settings', async () => {
    ble.isAllowed = false;
    await service.startDiscovery({ usb: false });
    await service.retryIfAllowed();
    expect(ble.permissionRequests).toBe(1); // another question would take the app from the front again
    ble.isAllowed = true;
    await service.retryIfAllowed();
    await service.startDiscovery({ usb: false });
    expect(ble.observer).toBeDefined();
  });

  test('runs while somebody wants it, and asks for permission once each time', async () => {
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

  test('ends also when nobody waited for its start', async () => {
    const starting = service.startDiscovery();
    service.stopDiscovery();
    await starting;
    expect([ble.observer, usb.observer]).toEqual([undefined, undefined]);
  });

  test('waits for a remembered Bluetooth device to show itself, not for one on a cable', async () => {
    await expect(service.waitForDevice('1:2')).resolves.toMatchObject({ id: '1:2' });
    const waits = [follow(service.waitForDevice('nano')), follow(service.waitForDevice('other'))];
    await pass(14_000);
    expect(waits).toEqual([{}, {}]);
    ble.see('nano');
    await pass(1_000);
    expect(waits).toEqual([{ result: expect.objectContaining({ id: 'nano' }) }, { result: null }]);
    expect(ble.observer).toBeUndefined();
  });

  test('writes a device once its many reports have stopped', async () => {
    await service.startDiscovery();
    const write = jest.spyOn(stores.app, 'set');
    for (let i = 0; i < 10; i++) {
      ble.see('new');
      await pass(100);
    }
    expect(write).not.toHaveBeenCalled();
    await pass(1_000);
    expect(write).toHaveBeenCalledTimes(1);
    const ids = JSON.parse(stores.app.get(DEVICES)!).map(({ id }: { id: string }) => id);
    expect(ids).toEqual(['nano', '1:2', 'new']);
  });
});
