import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { PushNotification } from '@/platform/push/types';
import { appStorage } from '@/platform/storage/appStorage';
import type { NotificationService } from './notificationService';
import { DEFAULT_NOTIFICATION_PREFERENCES } from './preferences';

type Listener = (notification: PushNotification) => void;

const newPhone = () => ({
  isPermitted: true,
  isPhysicalDevice: true,
  channels: [] as string[],
  lastTapped: null as PushNotification | null,
  tap: (() => {}) as Listener,
  receive: (() => {}) as Listener,
  comeToFront: () => {},
});
let mockPhone = newPhone();

jest.mock('@/platform/push/pushService', () => ({
  pushService: {
    get isPhysicalDevice() {
      return mockPhone.isPhysicalDevice;
    },
    isPermitted: async () => mockPhone.isPermitted,
    askPermission: async () => false,
    setChannel: async ({ id }: { id: string }) => void mockPhone.channels.push(id),
    getToken: async () => 'the token',
    presentInForeground() {},
    onReceived: (listener: Listener) => ((mockPhone.receive = listener), () => {}),
    onTapped: (listener: Listener) => ((mockPhone.tap = listener), () => {}),
    getLastTapped: async () => mockPhone.lastTapped,
    clearBadge: async () => {},
  },
}));
jest.mock('@/platform/runtime/foreground', () => ({
  onForeground: (listener: () => void) => ((mockPhone.comeToFront = listener), () => {}),
}));

const { running, injectFault } = networkOnDevnet();
const [ann, ben] = [person('ann').address, person('ben').address];
const rows = () => running.devnet.world.backend.rows;
const subscribed = () => rows().account_subscriptions.map((row) => row.account_address);
const goDown = () => injectFault({ kind: 'dropped', path: '/backend/*' });
const comeBack = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
const wallet = async () =>
  (await import('@/services/accounts/MultiAccountWalletService')).MultiAccountWalletService;
const accounts = async () => (await (await wallet()).getCurrentWallet())?.accounts ?? [];
const reset = async () => (await import('@/services/reset/resetWallet')).resetWallet();

let service: NotificationService;

/** Requests go one at a time: when this one has ended, so have all before it. */
const settled = () => service.getPreferences(ann).catch(() => null);

/** What a start of the app does, with nothing left in memory of the last. */
async function start() {
  service?.cleanup();
  service = new (await import('./notificationService')).NotificationService();
  await service.initialize();
  const held = await accounts();
  if (held.length > 0 && (await service.registerPushToken()))
    await service.subscribeAllAccounts(held);
  await settled();
}

beforeEach(async () => {
  service?.cleanup();
  mockPhone = newPhone();
  await reset();
  Object.assign(rows(), { account_subscriptions: [], push_tokens: [] });
  for (const address of [ann, ben]) await (await wallet()).addWatchAccount({ address });
  await start();
});

describe('subscriptions', () => {
  it('subscribes every account once, and never over stored preferences', async () => {
    expect(rows().push_tokens).toMatchObject([
      { push_token: 'the token', device_id: service.getDeviceId() },
    ]);
    expect(mockPhone.channels).toEqual(['messages', 'transactions', 'default']);
    expect(await service.updatePreferences(ann, { minZunAmount: 5_000_000 })).toBe(true);
    await start();
    expect(subscribed()).toEqual([ann, ben]);
    expect(await service.getPreferences(ann)).toEqual({
      ...DEFAULT_NOTIFICATION_PREFERENCES,
      messages: false,
      minZunAmount: 5_000_000,
    });
  });

  it('takes a preference that is none as it was at first', async () => {
    const row = rows().account_subscriptions.find((one) => one.account_address === ann)!;
    Object.assign(row, { min_zun_amount: { amount: 5 }, notify_zun_payments: null });
    Object.assign(row, { notify_price_alerts: true });
    expect(await service.getPreferences(ann)).toEqual({
      ...DEFAULT_NOTIFICATION_PREFERENCES,
      messages: false,
      priceAlerts: true,
    });
  });

  it('leaves an account off over a restart, until it is switched on', async () => {
    expect(await service.disableAccount(ann)).toBe(true);
    await start();
    expect(await service.getPreferences(ann)).toBeNull();
    expect(await service.updatePreferences(ann, { messages: true })).toBe(false);
    await service.subscribeAccount(ann);
    await start();
    expect(subscribed()).toEqual([ben, ann]);
  });

  it('says so when the back end is down, and changes nothing later', async () => {
    await goDown();
    await expect(service.getPreferences(ann)).rejects.toThrow();
    expect(await service.disableAccount(ann)).toBe(false);
    expect(await service.subscribeAccount(ann)).toBe(false);
    expect(await service.registerPushToken()).toBeNull();
    await comeBack();
    await start();
    expect(subscribed()).toEqual([ann, ben]);
  });

  it('refuses what is no address', async () => {
    expect(await service.subscribeAccount(ann.slice(1))).toBe(false);
    expect(await service.unsubscribeAccount({ address: ben })).toBe(true);
    expect(subscribed()).toEqual([ann]);
  });

  it.each(['isPermitted', 'isPhysicalDevice'] as const)(
    'has no token unless the phone %s',
    async (fact) => {
      mockPhone = { ...newPhone(), [fact]: false };
      expect(await service.registerPushToken()).toBeNull();
      expect(mockPhone.channels).toEqual([]);
    },
  );
});

describe('nothing stays behind', () => {
  const deleteAnn = async () => (await wallet()).deleteAccount((await accounts())[0]!.id);
  async function restoreBen() {
    const { replaceWallet } = await import('@/services/backup/restore/replaceWallet');
    await replaceWallet([{ account: (await accounts())[1]! }]);
  }
  const left = () => [subscribed(), rows().push_tokens.length];

  describe.each([
    ['a deletion', deleteAnn, [[ben], 1]],
    ['a restore', restoreBen, [[ben], 1]],
    ['a reset', reset, [[], 0]],
  ])('after %s', (_, leave, expected) => {
    it('at once', async () => {
      await leave();
      await settled();
      expect(left()).toEqual(expected);
    });

    it.each([
      ['the next start', start],
      ['the next return to the app', () => mockPhone.comeToFront()],
    ])('without network: at %s', async (_, later) => {
      await goDown();
      await leave();
      await settled();
      await comeBack();
      expect(left()).toEqual([[ann, ben], 1]);
      mockPhone.isPermitted = false;
      await later();
      await settled();
      expect(left()).toEqual(expected);
    });
  });

  it('not even on the phone, of an account that was switched off', async () => {
    await service.disableAccount(ann);
    await deleteAnn();
    await settled();
    expect(JSON.stringify(await appStorage.multiGet(await appStorage.getAllKeys()))).not.toContain(
      ann,
    );
  });

  it('and the wallet that follows a reset is notified without a restart', async () => {
    await reset();
    const done = new Promise((resolve) => {
      const subscribe = service.subscribeAllAccounts.bind(service);
      service.subscribeAllAccounts = (all) => subscribe(all).then(resolve);
    });
    await (await wallet()).addWatchAccount({ address: ben });
    await done;
    expect(left()).toEqual([[ben], 1]);
    await start();
    expect(left()).toEqual([[ben], 1]);
  });

  it('and nobody hears of the accounts that a phone is restored with as a signer', async () => {
    await reset();
    const { settings } = await import('@/services/preferences/settings');
    await settings.appMode.save('signer');
    await (await wallet()).addWatchAccount({ address: ben });
    for (let i = 0; i < 5; i++) await settled();
    expect(left()).toEqual([[], 0]);
    await settings.appMode.remove();
  });
});

describe('taps', () => {
  const notification = (id: string) => ({ id, data: { type: 'message', sender: id } });
  const handled = () => {
    const senders: unknown[] = [];
    service.setNotificationTapHandler(({ sender }) => senders.push(sender));
    return senders;
  };

  it('holds the last one for the handler, and hands it over once', () => {
    mockPhone.tap(notification('first'));
    mockPhone.tap(notification('second'));
    expect([handled(), handled()]).toEqual([['second'], []]);
  });

  it('delivers the one that opened the app once, however often the system names it', async () => {
    mockPhone.lastTapped = notification('opening');
    await start();
    const senders = handled();
    mockPhone.tap(notification('opening'));
    await service.initialize();
    await start();
    expect([senders, handled()]).toEqual([['opening'], []]);
  });

  it.each([
    [
      'a tap in the running app',
      () => mockPhone.tap((mockPhone.lastTapped = notification('seen'))),
    ],
    [
      'a notification without a type',
      () => (mockPhone.lastTapped = { id: 'x', data: { sender: 'x' } }),
    ],
  ])('does not take %s for the opening one', async (_, happen) => {
    happen();
    await start();
    expect(handled()).toEqual([]);
  });

  it('shows what arrives as a toast that can be tapped', async () => {
    const toast = jest.spyOn((await import('./NotificationTaps')).notificationHooks, 'showToast');
    const senders = handled();
    mockPhone.receive(notification('silent'));
    mockPhone.receive({ ...notification('seen'), body: 'Hello' });
    expect(toast.mock.calls).toEqual([['Notification', 'Hello', expect.any(Function)]]);
    toast.mock.calls[0]![2]();
    expect(senders).toEqual(['seen']);
  });
});

it('does nothing in a build without a back end', async () => {
  jest.replaceProperty((await import('@/platform/environment')).backend, 'supabaseUrl', '');
  await start();
  expect(service.getDeviceId()).toBeNull();
  expect(await service.unsubscribeAccount(ann)).toBe(false);
  expect(subscribed()).toEqual([ann, ben]);
});
