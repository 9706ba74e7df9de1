import { AsyncLocalStorage } from 'node:async_hooks';

import { startDevnet, type Devnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { person } from '~/devnet/people';
import { randomFrom } from '~/tests/support/randomFrom';
import type { AccountRecord } from '@/services/model/types';
import type { SigningRequest, TransactionRequest } from '@/services/transactions/types';
import { isSent, isUnclear, type SendOutcome } from './tell/outcome';

/**
 * Many payments at the same time, with random network faults, connections that repeat requests by themselves, busy nodes, an
 * indexer that lags, wrong clocks, restarts of the app, and a second phone with the same keys. People press "Try Again" or
 * "Finish It" and, if the app was closed, they have left it or it says that nothing was sent, "Send" until they know that they
 * have paid as often as they wanted, or they give up. In the end, the ledger must agree with what the app has said, and
 * nobody may have paid more often than they wanted.
 */
const SEED = Number(process.env.SEED ?? 20_261_226);
const PAYMENTS = 40;
const CONCURRENT_PAYMENTS = 4;
const PIN = '314159';
const sender = person('alice');
const recipients = ['bob', 'carol', 'dave'].map((name) => person(name).address);

jest.mock('@/utils/async/wait', () => ({ wait: () => new Promise((go) => setTimeout(go, 1)) }));
// The SDK has no state, and loading it again at each restart would take most of the test's time
jest.mock('algosdk', () => {
  const cache = globalThis as { algosdk?: object };
  return (cache.algosdk ??= jest.requireActual('algosdk'));
});

/** What the app told the user. */
type Reported = SendOutcome | { message: string };
const NOTHING = { message: 'nothing' };

/** The journal of each phone. They have nothing else in common than the keys. */
const journals: (string | null)[] = [null, null];

/** One run of the app, from its start until it is killed while payments are in progress. */
interface AppRun {
  phone: number;
  isRunning: boolean;
  killed: Promise<Reported>;
  kill: () => void;
  /** What the screen does before it asks for the PIN. */
  findObstacle: (request: SigningRequest) => Promise<SendOutcome | undefined>;
  finishTransaction: typeof import('./finishTransaction').finishTransaction;
  account: AccountRecord;
  TransactionAuthController: typeof import('@/services/authorisation/TransactionAuthController').TransactionAuthController;
}

const BUSY = 'TransactionPool.Remember: fee {1000} below threshold 2000';
let repeatsRequests: ((probability: number) => boolean) | undefined;
const appRuns = new AsyncLocalStorage<AppRun>();
let devnet: Devnet;
let app: Promise<AppRun>;

beforeAll(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  globalThis.ZUN_DEVNET = devnet.url;
  const realFetch = globalThis.fetch;
  // A killed app sends no requests and receives no responses
  globalThis.fetch = async (...request) => {
    const current = appRuns.getStore();
    // Phones repeat a request by themselves if its connection breaks before the response. Busy nodes check the fee before they
    // look whether they already have the transaction
    if (String(request[0]).endsWith('/v2/transactions') && repeatsRequests?.(0.15)) {
      await realFetch(...request).catch(() => undefined);
      if (repeatsRequests(0.5)) return Response.json({ message: BUSY }, { status: 400 });
    }
    const response = current?.isRunning === false ? undefined : await realFetch(...request);
    if (!response || current?.isRunning === false) throw new TypeError('The app was killed');
    return response;
  };
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.importStandardAccount({ mnemonic: sender.mnemonic });
  app = startApp(0, 0);
});
afterAll(() => devnet.close());

async function startApp(phone: number, clockError: number): Promise<AppRun> {
  jest.resetModules();
  jest.spyOn(Date, 'now').mockImplementation(() => new Date().getTime() + clockError);
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { TransactionAuthController } =
    await import('@/services/authorisation/TransactionAuthController');
  const { toSendRequest } = await import('@/services/transactions/requests');
  const { prepareRequest } = await import('./prepare/prepareRequest');
  const { finishTransaction } = await import('./finishTransaction');
  const { storage } = await import('@/platform/adapters');
  const { getItem, setItem } = storage;
  const isJournal = (key: string) => key === 'zun_send_journal';
  storage.getItem = async (key) => (isJournal(key) ? journals[phone]! : getItem(key));
  storage.setItem = async (key, value) => {
    if (!isJournal(key)) return setItem(key, value);
    if (!started.isRunning) return new Promise(() => {});
    journals[phone] = value;
  };
  const [account] = await MultiAccountWalletService.getAllAccounts();
  const started = {
    phone,
    isRunning: true,
    account: account!,
    TransactionAuthController,
    findObstacle: async (request) => (await prepareRequest(toSendRequest(request)!)).obstacle,
    finishTransaction,
  } as AppRun;
  started.killed = new Promise((resolve) => {
    started.kill = () => {
      started.isRunning = false;
      storage.multiSet = () => new Promise(() => {});
      resolve(NOTHING);
    };
  });
  return started;
}

test(`every payment is made exactly once, and reported correctly (seed ${SEED})`, async () => {
  const { chance, upTo, oneOf } = randomFrom(SEED);
  const wrong: object[] = [];
  const { zun, algorand } = devnet.world.chains;
  const lag = randomFrom(SEED + 1);
  repeatsRequests = randomFrom(SEED + 2).chance;
  const blockTimer = setInterval(() => {
    for (const chain of [zun, algorand]) {
      chain.indexerLag = lag.chance(0.5) ? 0 : lag.upTo(60);
      chain.advance();
    }
  }, 10);
  const injectFault = (fault: Fault) =>
    fetch(`${devnet.url}/control/faults`, { method: 'POST', body: JSON.stringify(fault) });

  const injectRandomFaults = async () => {
    const times = 1 + upTo(4);
    const submissions = '*/algod/v2/transactions';
    const refusal = {
      kind: 'status',
      path: submissions,
      status: oneOf([200, 400, 403]),
      times,
    } as const;
    const transactionNotFound = {
      kind: 'status',
      path: '*/pending/*',
      status: 404,
      times: 3 * times,
    } as const;
    const networkFault = {
      path: oneOf([submissions, submissions, '*/algod/*', '*/indexer/*', '*/indexer/*']),
      kind: oneOf(['slow', 'status', 'garbled', 'dropped', 'responseLost', 'responseLost']),
      times,
      ms: upTo(40),
      status: oneOf([429, 502, 503]),
    } as Fault;
    // The worst case: the node that accepted it is replaced by one that doesn't know it
    const replacedNode = [
      { kind: 'responseLost', path: submissions, times: 1 } as const,
      refusal,
      transactionNotFound,
    ];
    // Whoever asks what has become of a payment gets no answer
    const lookups = { kind: 'status', status: oneOf([429, 503]), times: 6 } as const;
    const noLookups = [
      { ...lookups, path: '*/pending/*' },
      { ...lookups, path: '*/indexer/*' },
    ];
    const faults = oneOf<Fault[]>([
      noLookups,
      [refusal, ...noLookups],
      [networkFault],
      [networkFault],
      [networkFault],
      [refusal],
      [transactionNotFound],
      replacedNode,
    ]);
    for (const fault of faults) await injectFault(fault);
  };

  /**
   * Presses "Send" and whatever follows from it. `isWantedAgain` is the answer to the question whether a payment that has
   * gone through should be made again.
   */
  async function pay(
    current: AppRun,
    transferParams: TransactionRequest,
    isWantedAgain: (id: string, phone: number) => boolean,
  ): Promise<Reported> {
    const { account, killed } = current;
    /** "Try Again" or "Finish It". */
    const finish = async (outcome: SendOutcome): Promise<SendOutcome> => {
      if (!isUnclear(outcome) || chance(0.2)) return outcome;
      const { transactionId, isEarlier } = outcome;
      const finished = await current.finishTransaction(transactionId);
      return finish(isEarlier ? { ...finished, isEarlier } : finished);
    };
    const confirm = async (request: SigningRequest): Promise<Reported> => {
      const obstacle = await current.findObstacle(request).catch(() => undefined);
      const result = obstacle ?? (await authorise(current, request));
      if ('message' in result) return result;
      const outcome = await finish(result);
      const { transactionId, status, isEarlier } = outcome;
      const isAsked = isEarlier && status === 'confirmed';
      if (!isAsked || !isWantedAgain(transactionId, current.phone)) return outcome;
      return confirm({ ...request, repeats: transactionId });
    };
    const reported = appRuns.run(current, () =>
      confirm({ type: 'zun_transfer', account, transferParams }).catch((error): Reported => ({
        message: String(error),
      })),
    );
    return Promise.race([reported, killed]);
  }

  /** Returns what the user was told. */
  function authorise(current: AppRun, request: SigningRequest): Promise<Reported> {
    const cancelAfter = chance(0.2) ? upTo(120) : undefined;
    const doubleTap = chance(0.3);
    const isSeen = chance(0.9); // otherwise the user has left the app
    return new Promise((report) => {
      const controller = new current.TransactionAuthController();
      let hasEnteredPin = false;
      controller.subscribe(({ state, error, ledgerError, result }) => {
        if (!current.isRunning) return;
        const outcome = result?.outcome;
        if (outcome && !isSeen) return report(NOTHING);
        const failure = error ?? (ledgerError && result?.error);
        if (outcome) report(outcome);
        else if (failure) report({ message: failure.message });
        if (state !== 'authenticating' || hasEnteredPin) return;
        hasEnteredPin = true;
        void controller.authenticateWithPin(PIN);
        if (doubleTap) void controller.authenticateWithPin(PIN);
      });
      void controller.initializeSigningFlow(request);
      if (cancelAfter !== undefined)
        setTimeout(() => controller.cancel() && report({ message: 'cancelled' }), cancelAfter);
    });
  }

  const payments = Array.from({ length: PAYMENTS }, (_, i) => ({
    request: {
      from: sender.address,
      to: oneOf(recipients),
      amount: 10_000n + BigInt(i),
      networkId: oneOf(['zun-mainnet', 'algorand-mainnet'] as const),
    },
    timesWanted: chance(0.25) ? 2 : 1,
    /** The payments that the user knows of, with the phone that has told it. */
    known: new Map<string, number>(),
    reports: [] as Reported[],
  }));

  const remaining = [...payments];
  const makePayments = async () => {
    for (let payment = remaining.shift(); payment; payment = remaining.shift()) {
      const { request, timesWanted, known, reports } = payment;
      const isWantedAgain = (id: string, phone: number) => {
        known.set(id, phone);
        return known.size < timesWanted;
      };
      while (known.size < timesWanted) {
        if (chance(0.5)) await injectRandomFaults();
        const current = await app;
        const report = await pay(current, request, isWantedAgain);
        reports.push(report);
        if ('status' in report && isSent(report)) {
          // A phone doesn't know what the other one has told
          if (known.get(report.transactionId) === current.phone)
            wrong.push({ amount: request.amount, reports });
          known.set(report.transactionId, current.phone);
        } else if (chance(0.15)) break;
      }
    }
  };
  const changingNetworks = (async () => {
    while (remaining.length > 0) {
      await new Promise((resolve) => setTimeout(resolve, upTo(120)));
      const { NetworkService } = await import('@/services/network/NetworkService');
      const networkId = oneOf(['zun-mainnet', 'algorand-mainnet'] as const);
      await NetworkService.getInstance().switchNetwork(networkId);
    }
  })();
  const restarting = (async () => {
    while (remaining.length > 0) {
      await new Promise((resolve) => setTimeout(resolve, 300 + upTo(900)));
      (await app).kill();
      app = startApp(upTo(2), chance(0.3) ? (upTo(5) - 2) * 40 * 3_600_000 : 0);
    }
  })();
  await Promise.all(Array.from({ length: CONCURRENT_PAYMENTS }, makePayments));
  await restarting;
  await changingNetworks;
  await new Promise((resolve) => setTimeout(resolve, 100));
  clearInterval(blockTimer);

  for (const { request, timesWanted, known, reports } of payments) {
    const chain = request.networkId === 'zun-mainnet' ? zun : algorand;
    const confirmed = chain.history
      .of(sender.address)
      .filter(({ txn }) => txn.payment?.amount === request.amount)
      .map(({ id }) => id);
    const isCorrect =
      confirmed.length <= timesWanted && [...known.keys()].every((id) => confirmed.includes(id));
    if (!isCorrect)
      wrong.push({ amount: request.amount, reports, known: [...known.keys()], confirmed });
  }
  expect(wrong).toEqual([]);
}, 240_000);
