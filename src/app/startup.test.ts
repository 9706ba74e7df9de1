import { type Navigation, type StartupServices, initializeServices } from './startup';

const settle = () => new Promise((resolve) => setTimeout(resolve, 20));
const request = {
  id: 7,
  topic: 't',
  params: { request: { method: 'm', params: [] }, chainId: 'c' },
};

function setUp(changes: Partial<StartupServices> = {}, route = 'HomeMain') {
  const calls: string[] = [];
  const opened: [string, unknown][] = [];
  const handlers = new Map<string, (payload: never) => void>();
  const note =
    <T>(name: string, result?: T) =>
    async () => {
      calls.push(name);
      return result as T;
    };
  const navigation: Navigation = {
    isReady: () => true,
    canGoBack: () => true,
    goBack: () => calls.push('back'),
    currentRoute: () => route,
    navigate: (name, params) => opened.push([name, params]),
  };
  const services: StartupServices = {
    getAppMode: note('mode', 'wallet' as const),
    initializeNetwork: note('network'),
    readAccounts: async () => [{} as never],
    startLedger: note('ledger'),
    links: { setNavigation: () => calls.push('reference'), initialize: note('links') },
    loadNotifications: async () => ({
      initialize: note('notifications'),
      registerPushToken: note('token', 'abc'),
      subscribeAllAccounts: note('subscribe'),
      cleanup: () => calls.push('cleanup'),
    }),
    walletConnect: {
      initialize: note('walletConnect'),
      on: (event, handler) => handlers.set(event, handler),
      off: (event) => handlers.delete(event),
      pendingRequests: () => [],
    },
    requestQueue: {
      setProcessing: note('queue'),
      isEmpty: async () => true,
      peek: async () => null,
      dequeue: note('dequeue', null),
      enqueue: note('enqueue'),
    },
    ...changes,
  };
  return { calls, opened, handlers, stop: initializeServices(services, navigation) };
}

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation(() => {});
  }
});

test('wallet mode starts everything in its order, signer mode only the network and the Ledger', async () => {
  const wallet = setUp();
  await settle();
  const without = (...names: string[]) =>
    wallet.calls.filter((call) => !names.includes(call)).join(' ');
  expect(without('queue', 'ledger')).toBe(
    'mode network walletConnect reference links notifications token subscribe',
  );
  expect(without('notifications', 'token', 'subscribe')).toBe(
    'mode network walletConnect reference links queue ledger',
  );
  const signer = setUp({ getAppMode: async () => 'signer' });
  await settle();
  expect(signer.calls).toEqual(['network', 'ledger']);
  expect(signer.handlers.size).toBe(0);
});

test('a failed WalletConnect start ends the sequence, failed notifications do not', async () => {
  const failing = async () => {
    throw new Error('offline');
  };
  const first = setUp();
  await settle();
  const { walletConnect, notifications } = {
    walletConnect: { initialize: failing, on() {}, off() {}, pendingRequests: () => [] },
    notifications: {
      initialize: failing,
      registerPushToken: async () => null,
      subscribeAllAccounts: async () => {},
      cleanup() {},
    },
  };
  const ended = setUp({ walletConnect });
  const goesOn = setUp({ loadNotifications: async () => notifications });
  await settle();
  expect(ended.calls).toEqual(['mode', 'network']);
  expect(goesOn.calls).toContain('ledger');
  first.stop();
  expect(first.handlers.size).toBe(0);
});

test('a question for permission that stays open holds nothing back', async () => {
  const { calls } = setUp({
    loadNotifications: async () => ({
      initialize: async () => {},
      registerPushToken: () => new Promise(() => {}),
      subscribeAllAccounts: async () => {},
      cleanup() {},
    }),
  });
  await settle();
  expect(calls.slice(-2)).toEqual(['queue', 'ledger']);
});

test('a network check that never answers holds nothing back for long', async () => {
  jest.useFakeTimers();
  const { calls } = setUp({ initializeNetwork: () => new Promise(() => {}) });
  await jest.advanceTimersByTimeAsync(6_000);
  jest.useRealTimers();
  expect(calls).toContain('links');
});

test('requests open their screen, wait while it is open, and are asked for if they came early', async () => {
  const free = setUp();
  const busy = setUp({}, 'WalletConnectTransactionRequest');
  await settle();
  free.handlers.get('session_request')?.(request as never);
  busy.handlers.get('session_request')?.(request as never);
  free.handlers.get('session_proposal')?.({ id: 1 } as never);
  await settle();
  expect(free.opened).toEqual([
    ['WalletConnectTransactionRequest', { requestEvent: request }],
    ['WalletConnectSessionProposal', { proposal: { id: 1 } }],
  ]);
  expect(busy.opened).toEqual([]);
  expect(busy.calls).toContain('enqueue');

  const early = setUp({
    walletConnect: {
      initialize: async () => {},
      on() {},
      off() {},
      pendingRequests: () => [request],
    },
  });
  await settle();
  expect(early.opened).toEqual([['WalletConnectTransactionRequest', { requestEvent: request }]]);
});
