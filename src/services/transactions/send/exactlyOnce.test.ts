import { AsyncLocalStorage } from 'node:async_hooks';

import { startDevnet, type Devnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { person } from '~/devnet/people';
import type { AccountRecord } from '@/services/model/types';
import type { TransactionRequest } from '@/services/transactions/types';
import type { SendOutcome } from './outcome';

/**
 * Many payments at the same time, with random network faults and restarts of the app. Each is repeated until the app
 * reports it as sent, or until the user gives up. In the end, the ledger must agree with what the app reported.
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

/** A random number generator with a seed, so that a failed run can be repeated. */
function randomFrom(seed: number) {
  let state = seed;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
  return {
    chance: (probability: number) => next() < probability,
    upTo: (limit: number) => Math.floor(next() * limit),
    oneOf: <T>(items: readonly T[]): T => items[Math.floor(next() * items.length)]!,
  };
}

/** What the app told the user. */
type Reported =
  | { outcome: SendOutcome['status']; id: string }
  | { outcome: 'failed'; message: string }
  | { outcome: 'cancelled' | 'nothing' };

/** One run of the app, from its start until it is killed while payments are in progress. */
interface AppRun {
  isRunning: boolean;
  killed: Promise<Reported>;
  kill: () => void;
  acknowledgeOutcome: (outcome: SendOutcome) => Promise<void>;
  account: AccountRecord;
  TransactionAuthController: typeof import('@/services/authorisation/TransactionAuthController').TransactionAuthController;
}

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
    const response = current?.isRunning === false ? undefined : await realFetch(...request);
    if (!response || current?.isRunning === false) throw new TypeError('The app was killed');
    return response;
  };
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.importStandardAccount({ mnemonic: sender.mnemonic });
  app = startApp();
});
afterAll(() => devnet.close());

async function startApp(): Promise<AppRun> {
  jest.resetModules();
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { TransactionAuthController } =
    await import('@/services/authorisation/TransactionAuthController');
  const { storage } = await import('@/platform/adapters');
  const { acknowledgeOutcome } = await import('./journal');
  const [account] = await MultiAccountWalletService.getAllAccounts();
  const started = {
    isRunning: true,
    account: account!,
    TransactionAuthController,
    acknowledgeOutcome,
  } as AppRun;
  started.killed = new Promise((resolve) => {
    started.kill = () => {
      started.isRunning = false;
      storage.multiSet = () => new Promise(() => {});
      resolve({ outcome: 'nothing' });
    };
  });
  return started;
}

test(`every payment is made exactly once, and reported correctly (seed ${SEED})`, async () => {
  const { chance, upTo, oneOf } = randomFrom(SEED);
  const { zun, algorand } = devnet.world.chains;
  const blockTimer = setInterval(() => [zun, algorand].forEach((chain) => chain.advance()), 10);
  const injectFault = (fault: Fault) =>
    fetch(`${devnet.url}/control/faults`, { method: 'POST', body: JSON.stringify(fault) });

  const injectRandomFaults = async () => {
    const times = 1 + upTo(4);
    const submissions = '*/v2/transactions';
    const refusal = {
      kind: 'status',
      path: submissions,
      status: oneOf([400, 403]),
      times,
    } as const;
    const transactionNotFound = {
      kind: 'status',
      path: '*/pending/*',
      status: 404,
      times: 3 * times,
    } as const;
    const networkFault = {
      path: oneOf([submissions, submissions, '*/algod/*', '*/indexer/*']),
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
    const faults = oneOf<Fault[]>([
      [networkFault],
      [networkFault],
      [networkFault],
      [refusal],
      [transactionNotFound],
      replacedNode,
    ]);
    for (const fault of faults) await injectFault(fault);
  };

  /** Uses the controller like a screen, and returns what the user was told. */
  async function pay(transferParams: TransactionRequest): Promise<Reported> {
    const current = await app;
    const { account, killed, TransactionAuthController } = current;
    const cancelAfter = chance(0.2) ? upTo(120) : undefined;
    const doubleTap = chance(0.3);
    const isSeen = chance(0.9); // otherwise the app was locked by then
    const reported = appRuns.run(
      current,
      () =>
        new Promise<Reported>((report) => {
          const controller = new TransactionAuthController();
          let hasEnteredPin = false;
          controller.subscribe(({ state, error, ledgerError, result }) => {
            if (!current.isRunning) return;
            const outcome = result?.outcome;
            if (outcome && !isSeen) return report({ outcome: 'nothing' });
            const failure = error ?? (ledgerError && result?.error);
            if (outcome) {
              report({ outcome: outcome.status, id: outcome.transactionId });
              void current.acknowledgeOutcome(outcome);
            } else if (failure) report({ outcome: 'failed', message: failure.message });
            if (state !== 'authenticating' || hasEnteredPin) return;
            hasEnteredPin = true;
            void controller.authenticateWithPin(PIN);
            if (doubleTap) void controller.authenticateWithPin(PIN);
          });
          void controller.initializeSigningFlow({ type: 'zun_transfer', account, transferParams });
          if (cancelAfter !== undefined)
            setTimeout(() => controller.cancel() && report({ outcome: 'cancelled' }), cancelAfter);
        }),
    );
    return Promise.race([reported, killed]);
  }

  const payments = Array.from({ length: PAYMENTS }, (_, i) => ({
    request: {
      from: sender.address,
      to: oneOf(recipients),
      amount: 10_000n + BigInt(i),
      networkId: oneOf(['zun-mainnet', 'algorand-mainnet'] as const),
    },
    timesWanted: chance(0.15) ? 2 : 1,
    sent: [] as string[],
    reports: [] as Reported[],
  }));

  const remaining = [...payments];
  const makePayments = async () => {
    for (let payment = remaining.shift(); payment; payment = remaining.shift()) {
      while (payment.sent.length < payment.timesWanted) {
        if (chance(0.5)) await injectRandomFaults();
        const report = await pay(payment.request);
        payment.reports.push(report);
        // "sentEarlier" may report the same payment twice, but "sent" must always be a new one
        const isNew = report.outcome === 'sentEarlier' && !payment.sent.includes(report.id);
        if ('id' in report && (report.outcome === 'sent' || isNew)) payment.sent.push(report.id);
        else if (chance(0.2)) break;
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
      app = startApp();
    }
  })();
  await Promise.all(Array.from({ length: CONCURRENT_PAYMENTS }, makePayments));
  await restarting;
  await changingNetworks;
  await new Promise((resolve) => setTimeout(resolve, 100));
  clearInterval(blockTimer);

  const wrong: object[] = [];
  for (const { request, sent, reports } of payments) {
    const chain = request.networkId === 'zun-mainnet' ? zun : algorand;
    const confirmed = chain.history
      .of(sender.address)
      .filter(({ txn }) => txn.payment?.amount === request.amount)
      .map(({ id }) => id);
    // One more payment may be confirmed if the user was last told "unknown" or nothing. Cancelled attempts don't count.
    const last = reports.filter(({ outcome }) => outcome !== 'cancelled').at(-1)?.outcome;
    const mayBeMore = last === 'unknown' || last === 'nothing';
    const unreported = confirmed.filter((id) => !sent.includes(id));
    const isCorrect =
      new Set(sent).size === sent.length &&
      sent.every((id) => confirmed.includes(id)) &&
      unreported.length <= (mayBeMore ? 1 : 0);
    if (!isCorrect) wrong.push({ amount: request.amount, reports, sent, confirmed });
  }
  expect(wrong).toEqual([]);
}, 60_000);
