import { type StartupServices, initializeServices } from './startup';

/** All services of these tests answer before any timer. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

function setUp(changes: Partial<StartupServices> = {}) {
  const calls: string[] = [];
  const record =
    <T>(name: string, result?: T) =>
    async () => {
      calls.push(name);
      return result as T;
    };
  const services: StartupServices = {
    getAppMode: record('mode', 'wallet' as const),
    initializeNetwork: record('network'),
    readAccounts: async () => [{} as never],
    startLedger: record('ledger'),
    startLinks: record('links'),
    loadNotifications: async () => ({
      initialize: record('notifications'),
      areNotificationsEnabled: async () => true,
      registerPushToken: record('token', 'abc'),
      subscribeAllAccounts: record('subscribe'),
    }),
    whenInterruptible: async () => {},
    startWalletConnect: record('walletConnect'),
    openRequestQueue: record('queue'),
    ...changes,
  };
  initializeServices(services);
  return { calls };
}

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation(() => {});
  }
});

test('wallet mode starts all services in order, signer mode only the network and the Ledger', async () => {
  const wallet = setUp();
  await settle();
  const without = (...names: string[]) =>
    wallet.calls.filter((call) => !names.includes(call)).join(' ');
  expect(without('ledger')).toBe(
    'mode network walletConnect queue links notifications token subscribe',
  );
  expect(without('notifications', 'token', 'subscribe')).toBe(
    'mode network walletConnect queue links ledger',
  );
  const signer = setUp({ getAppMode: async () => 'signer' });
  await settle();
  expect(signer.calls).toEqual(['network', 'ledger']);
});

test('if WalletConnect fails to start, the rest is not started; if notifications fail, it is', async () => {
  const failing = async () => {
    throw new Error('offline');
  };
  const notifications = {
    initialize: failing,
    areNotificationsEnabled: async () => false,
    registerPushToken: async () => null,
    subscribeAllAccounts: async () => {},
  };
  const ended = setUp({ startWalletConnect: failing });
  const goesOn = setUp({ loadNotifications: async () => notifications });
  await settle();
  expect(ended.calls).toEqual(['mode', 'network']);
  expect(goesOn.calls).toContain('ledger');
});

test('an unanswered permission prompt delays no other service', async () => {
  const { calls } = setUp({
    loadNotifications: async () => ({
      initialize: async () => {},
      areNotificationsEnabled: async () => false,
      registerPushToken: () => new Promise(() => {}),
      subscribeAllAccounts: async () => {},
    }),
  });
  await settle();
  expect(calls).toContain('ledger');
});

test('a network check that hangs delays the other services only for a few seconds', async () => {
  jest.useFakeTimers();
  const { calls } = setUp({ initializeNetwork: () => new Promise(() => {}) });
  await jest.advanceTimersByTimeAsync(6_000);
  jest.useRealTimers();
  expect(calls).toContain('links');
});

test('a WalletConnect library that is slow to load delays no other service', async () => {
  const { calls } = setUp({ openRequestQueue: () => new Promise(() => {}) });
  await settle();
  expect(calls).toContain('ledger');
});

test.each([
  ['is registered at once if notifications are allowed', true],
  ['asks for them only when the user may be interrupted', false],
])('a locked app %s', async (_, isAllowed) => {
  let allow = () => {};
  const registerPushToken = jest.fn(async () => null);
  setUp({
    whenInterruptible: () => new Promise<void>((resolve) => (allow = resolve)),
    loadNotifications: async () => ({
      initialize: async () => {},
      areNotificationsEnabled: async () => isAllowed,
      registerPushToken,
      subscribeAllAccounts: async () => {},
    }),
  });
  await settle();
  expect(registerPushToken).toHaveBeenCalledTimes(isAllowed ? 1 : 0);
  allow();
  await settle();
  expect(registerPushToken).toHaveBeenCalledTimes(1);
});
