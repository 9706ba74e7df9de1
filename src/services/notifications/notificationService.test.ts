import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { PushNotification } from '@/platform/push/types';
import { generalStorage } from '@/platform/storage/generalStorage';
import type { NotificationService } from './notificationService';
import { DEFAULT_NOTIFICATION_PREFERENCES } from './preferences';

type Listener = (notification: PushNotification) => void;

const TOKEN_TIMEOUT_MS = 30_000;

const newPhone = () => ({
  isPermitted: true,
  isPhysicalDevice: true,
  questions: 0,
  tokenRequests: 0,
  /** Fails without a connection to the token server. */
  getToken: async () => 'the token',
  channels: [] as string[],
  lastTapped: null as PushNotification | null,
  tap: (() => {}) as Listener,
  receive: (() => {}) as Listener,
  returnToForeground: () => {},
});
let mockPhone = newPhone();

jest.mock('@/platform/push/pushService', () => ({
  pushService: {
    get isPhysicalDevice() {
      return mockPhone.isPhysicalDevice;
    },
    isPermitted: async () => mockPhone.isPermitted,
    async askPermission() {
      mockPhone.questions += 1;
      return false;
    },
    setChannel: async ({ id }: { id: string }) => void mockPhone.channels.push(id),
    getToken() {
      mockPhone.tokenRequests += 1;
      return mockPhone.getToken();
    },
    presentInForeground() {},
    onReceived: (listener: Listener) => ((mockPhone.receive = listener), () => {}),
    onTapped: (listener: Listener) => ((mockPhone.tap = listener), () => {}),
    getLastTapped: async () => mockPhone.lastTapped,
    clearBadge: async () => {},
  },
}));
jest.mock('@/platform/runtime/foreground', () => ({
  onForeground: (listener: () => void) => ((mockPhone.returnToForeground = listener), () => {}),
}));

/** Each removes a listener of the service, which would otherwise outlive the app. */
const mockStops: (() => void)[] = [];
jest.mock('@/services/accounts/record/walletChanges', () => {
  const actual = jest.requireActual('@/services/accounts/record/walletChanges');
  const onWalletChange = (listener: never) => mockStops.push(actual.onWalletChange(listener));
  return { ...actual, onWalletChange };
});
jest.mock('@/services/reset/cleanups', () => {
  const actual = jest.requireActual('@/services/reset/cleanups');
  const beforeWalletReset = (task: never) => mockStops.push(actual.beforeWalletReset(task));
  return { ...actual, beforeWalletReset };
});
const endApp = () => mockStops.splice(0).forEach((stop) => stop());

const { running, injectFault } = networkOnDevnet();
const [ann, ben] = [person('ann').address, person('ben').address];
const rows = () => running.devnet.world.backend.rows;
const subscribed = () => rows().account_subscriptions.map((row) => row.account_address);
const startOutage = () => injectFault({ kind: 'dropped', path: '/backend/*' });
const endOutage = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
const wallet = async () =>
  (await import('@/services/accounts/MultiAccountWalletService')).MultiAccountWalletService;
const accounts = async () => (await (await wallet()).getCurrentWallet())?.accounts ?? [];
const reset = async () => (await import('@/services/reset/resetWallet')).resetWallet();

let service: NotificationService;

/** Waits for all earlier requests, as the service sends one at a time. */
const settled = () => service.getPreferences(ann).catch(() => null);

/** Takes longer than a registration, for tests in which none may follow. */
async function idle() {
  for (let i = 0; i < 50; i++) await settled();
}

/** Resolves when `subscribeAllAccounts` has ended. */
const subscribing = () =>
  new Promise((resolve) => {
    const subscribe = service.subscribeAllAccounts.bind(service);
    service.subscribeAllAccounts = (all) => subscribe(all).then(resolve);
  });

/** Does what the app does when it starts, with a new service instance. */
async function start() {
  endApp();
  service = new (await import('./notificationService')).NotificationService();
  await service.initialize();
  const all = await accounts();
  if (all.length > 0 && (await service.registerPushToken()))
    await service.subscribeAllAccounts(all);
  await settled();
}

beforeEach(async () => {
  endApp();
  mockPhone = newPhone();
  await reset();
  Object.assign(rows(), { account_subscriptions: [], push_tokens: [] });
  for (const address of [ann, ben]) await (await wallet()).addWatchAccount({ address });
  await start();
});

describe('subscriptions', () => {
  it('subscribes every account once, and keeps existing preferences', async () => {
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

  it('replaces invalid preferences by their defaults', async () => {
    const row = rows().account_subscriptions.find((one) => one.account_address === ann)!;
    Object.assign(row, { min_zun_amount: { amount: 5 }, notify_zun_payments: null });
    Object.assign(row, { notify_price_alerts: true });
    expect(await service.getPreferences(ann)).toEqual({
      ...DEFAULT_NOTIFICATION_PREFERENCES,
      messages: false,
      priceAlerts: true,
    });
  });

  it('does not subscribe a disabled account at the next start', async () => {
    expect(await service.disableAccount(ann)).toBe(true);
    await start();
    expect(await service.getPreferences(ann)).toBeNull();
    expect(await service.updatePreferences(ann, { messages: true })).toBe(false);
    await service.subscribeAccount(ann);
    await start();
    expect(subscribed()).toEqual([ben, ann]);
  });

  it('reports failed requests, and does not repeat them later', async () => {
    await startOutage();
    await expect(service.getPreferences(ann)).rejects.toThrow();
    expect(await service.disableAccount(ann)).toBe(false);
    expect(await service.subscribeAccount(ann)).toBe(false);
    expect(await service.registerPushToken()).toBeNull();
    await endOutage();
    await start();
    expect(subscribed()).toEqual([ann, ben]);
  });

  it('waits only briefly for the rest of a response, and then sends the next request', async () => {
    jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(new ReadableStream()));
    jest.useFakeTimers();
    const saving = service.updatePreferences(ann, { messages: true });
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    expect(await saving).toBe(false);
    expect(await service.updatePreferences(ann, { messages: true })).toBe(true);
  });

  it('rejects an invalid address', async () => {
    expect(await service.subscribeAccount(ann.slice(1))).toBe(false);
    expect(await service.unsubscribeAccount({ address: ben })).toBe(true);
    expect(subscribed()).toEqual([ann]);
  });

  it.each(['isPermitted', 'isPhysicalDevice'] as const)(
    'gets no push token unless the phone %s',
    async (property) => {
      mockPhone = { ...newPhone(), [property]: false };
      expect(await service.registerPushToken()).toBeNull();
      expect(mockPhone.channels).toEqual([]);
    },
  );
});

describe('a phone without a push token', () => {
  const offline = () => Promise.reject(new Error('Error encountered while fetching Expo token'));

  beforeEach(() => {
    endApp();
    Object.assign(rows(), { account_subscriptions: [], push_tokens: [] });
  });

  it.each([
    ['notifications are allowed', { isPermitted: false }],
    ['the token server can be reached', { getToken: offline }],
  ])('registers once %s, when the app returns', async (_, atStart) => {
    mockPhone = { ...newPhone(), ...atStart };
    await start();
    await service.disableAccount(ben);
    const { questions } = mockPhone;
    mockPhone.returnToForeground();
    await idle();
    expect(mockPhone.questions).toBe(questions);
    expect(rows()).toMatchObject({ push_tokens: [], account_subscriptions: [] });

    Object.assign(mockPhone, { isPermitted: true, tokenRequests: 0 });
    const asked = new Promise<(token: string) => void>((resolve) => {
      mockPhone.getToken = () => new Promise(resolve);
    });
    const done = subscribing();
    for (let i = 0; i < 3; i++) mockPhone.returnToForeground(); // as after biometric prompts
    (await asked)('the token');
    await done;
    expect(rows().push_tokens).toHaveLength(1);
    expect(subscribed()).toEqual([ann]);
    expect(mockPhone.tokenRequests).toBe(1);
  });

  describe.each([
    ['in time', 0],
    ['late', TOKEN_TIMEOUT_MS],
  ])('does not register with a token that comes %s, but after', (_, delay) => {
    it.each([
      ['the wallet was reset', reset],
      [
        'the phone became a signer',
        async () => {
          const { settings } = await import('@/services/preferences/settings');
          await settings.appMode.save('signer');
          await service.unregisterDevice();
        },
      ],
    ])('%s', async (_, leave) => {
      mockPhone.getToken = offline;
      await start();
      let answer!: (token: string) => void;
      const asked = new Promise<void>((resolve) => {
        mockPhone.getToken = () => {
          jest.useFakeTimers();
          resolve();
          return new Promise((arrive) => (answer = arrive));
        };
      });
      mockPhone.returnToForeground();
      await asked;
      await jest.advanceTimersByTimeAsync(delay);
      jest.useRealTimers();
      await leave();
      answer('the token');
      await idle();
      expect(rows()).toMatchObject({ push_tokens: [], account_subscriptions: [] });
      const { settings } = await import('@/services/preferences/settings');
      await settings.appMode.remove();
    });
  });

  it('does not wait forever for a token, but registers when it comes', async () => {
    mockPhone.getToken = offline;
    await start();
    let connect!: (token: string) => void;
    const connected = new Promise<string>((resolve) => (connect = resolve));
    mockPhone.getToken = () => connected;
    jest.useFakeTimers();
    const registering = service.registerPushToken();
    await jest.advanceTimersByTimeAsync(TOKEN_TIMEOUT_MS);
    jest.useRealTimers();
    expect(await registering).toBeNull();
    mockPhone.getToken = offline; // a second request may fail on the way
    const done = subscribing();
    connect('the token');
    await done;
    expect(rows().push_tokens).toHaveLength(1);
    expect(subscribed()).toEqual([ann, ben]);
  });
});

describe('when the accounts of the wallet change', () => {
  const deleteAnn = async () => (await wallet()).deleteAccount((await accounts())[0]!.id);
  async function restoreBen() {
    const { replaceWallet } = await import('@/services/backup/restore/replaceWallet');
    await replaceWallet([{ account: (await accounts())[1]! }], 'wallet');
  }
  const backendState = () => [subscribed(), rows().push_tokens.length];

  describe.each([
    ['a deletion', deleteAnn, [[ben], 1]],
    ['a restore', restoreBen, [[ben], 1]],
    ['a reset', reset, [[], 0]],
  ])('%s deletes the rows of the removed accounts', (_, removeAccounts, expected) => {
    it('immediately', async () => {
      await removeAccounts();
      await settled();
      expect(backendState()).toEqual(expected);
    });

    it.each([
      ['the next start', start],
      ['the next return to the foreground', () => mockPhone.returnToForeground()],
    ])('at %s, if there was no network', async (_, retry) => {
      await startOutage();
      await removeAccounts();
      await settled();
      await endOutage();
      expect(backendState()).toEqual([[ann, ben], 1]);
      mockPhone.isPermitted = false;
      await retry();
      await settled();
      expect(backendState()).toEqual(expected);
    });
  });

  it('a removed account is also deleted from the list of disabled accounts', async () => {
    await service.disableAccount(ann);
    await deleteAnn();
    await settled();
    expect(
      JSON.stringify(await generalStorage.multiGet(await generalStorage.getAllKeys())),
    ).not.toContain(ann);
  });

  it('the accounts of a new wallet are subscribed without a restart, and only once', async () => {
    await reset();
    mockPhone.tokenRequests = 0;
    mockPhone.returnToForeground();
    await idle();
    expect(mockPhone.tokenRequests).toBe(0);
    const done = subscribing();
    await (await wallet()).addWatchAccount({ address: ben });
    await done;
    expect(backendState()).toEqual([[ben], 1]);
    await start();
    expect(backendState()).toEqual([[ben], 1]);
  });

  it('a phone that is restored as a signer subscribes no accounts', async () => {
    await reset();
    const { settings } = await import('@/services/preferences/settings');
    await settings.appMode.save('signer');
    await (await wallet()).addWatchAccount({ address: ben });
    mockPhone.returnToForeground();
    await idle();
    expect(backendState()).toEqual([[], 0]);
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

  it('keeps the last one until there is a handler, and delivers it once', () => {
    mockPhone.tap(notification('first'));
    mockPhone.tap(notification('second'));
    expect([handled(), handled()]).toEqual([['second'], []]);
  });

  it('delivers the one that opened the app once, even if the system reports it several times', async () => {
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
  ])('does not treat %s as the tap that opened the app', async (_, arrange) => {
    arrange();
    await start();
    expect(handled()).toEqual([]);
  });

  it('shows a notification that arrives in the foreground as a toast', async () => {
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
