import { AsyncLocalStorage } from 'node:async_hooks';

import { startDevnet, type Devnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { person } from '~/devnet/people';
import type { AccountRecord } from '@/services/model/types';
import type { TransactionRequest } from '@/services/transactions/types';
import type { SendOutcome } from './outcome';

/**
 * Many payments at once under random injectFault, each made by somebody who tries again until told that it was
 * sent, or gives up. In the end the ledger must agree with what they were told.
 */
const SEED = Number(process.env.SEED ?? 20_261_226);
const PAYMENTS = 40;
const LANES = 4;
const PIN = '314159';
const sender = person('alice');
const recipients = ['bob', 'carol', 'dave'].map((name) => person(name).address);

jest.mock('@/utils/async/wait', () => ({ wait: () => new Promise((go) => setTimeout(go, 1)) }));
// The library has no state; loading it again at each restart would take most of the time
jest.mock('algosdk', () => {
  const kept = globalThis as { algosdk?: object };
  return (kept.algosdk ??= jest.requireActual('algosdk'));
});

/** A small generator: the same seed gives the same trouble. */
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

type Told =
  | { outcome: SendOutcome['status']; id: string }
  | { outcome: 'failed'; message: string }
  | { outcome: 'cancelled' | 'nothing' };

/** One life of the app, from its start until it is ended in the middle of whatever it does. */
interface Life {
  isAlive: boolean;
  ended: Promise<Told>;
  end: () => void;
  acknowledgeOutcome: (outcome: SendOutcome) => Promise<void>;
  account: AccountRecord;
  TransactionAuthController: typeof import('@/services/authorisation/TransactionAuthController').TransactionAuthController;
}

const lives = new AsyncLocalStorage<Life>();
let devnet: Devnet;
let life: Promise<Life>;

beforeAll(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  globalThis.ZUN_DEVNET = devnet.url;
  const realFetch = globalThis.fetch;
  // Of a life that has ended nothing leaves any more, and nothing comes back to it
  globalThis.fetch = async (...request) => {
    const current = lives.getStore();
    const answer = current?.isAlive === false ? undefined : await realFetch(...request);
    if (!answer || current?.isAlive === false) throw new TypeError('The app has ended');
    return answer;
  };
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.importStandardAccount({ mnemonic: sender.mnemonic });
  life = startApp();
});
afterAll(() => devnet.close());

async function startApp(): Promise<Life> {
  jest.resetModules();
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { TransactionAuthController } =
    await import('@/services/authorisation/TransactionAuthController');
  const { storage } = await import('@/platform/adapters');
  const { acknowledgeOutcome } = await import('./journal');
  const [account] = await MultiAccountWalletService.getAllAccounts();
  const started = {
    isAlive: true,
    account: account!,
    TransactionAuthController,
    acknowledgeOutcome,
  } as Life;
  started.ended = new Promise((resolve) => {
    started.end = () => {
      started.isAlive = false;
      storage.multiSet = () => new Promise(() => {});
      resolve({ outcome: 'nothing' });
    };
  });
  return started;
}

test(`every payment is made once, and reported as what it was (seed ${SEED})`, async () => {
  const { chance, upTo, oneOf } = randomFrom(SEED);
  const { zun, algorand } = devnet.world.chains;
  const time = setInterval(() => [zun, algorand].forEach((chain) => chain.advance()), 10);
  const injectFault = (fault: Fault) =>
    fetch(`${devnet.url}/control/faults`, { method: 'POST', body: JSON.stringify(fault) });

  const randomTrouble = async () => {
    const times = 1 + upTo(4);
    const submissions = '*/v2/transactions';
    const refusal = {
      kind: 'status',
      path: submissions,
      status: oneOf([400, 403]),
      times,
    } as const;
    const forgetfulness = {
      kind: 'status',
      path: '*/pending/*',
      status: 404,
      times: 3 * times,
    } as const;
    const disturbance = {
      path: oneOf([submissions, submissions, '*/algod/*', '*/indexer/*']),
      kind: oneOf(['slow', 'status', 'garbled', 'dropped', 'responseLost', 'responseLost']),
      times,
      ms: upTo(40),
      status: oneOf([429, 502, 503]),
    } as Fault;
    // The worst: the node that took it is gone, and another behind the same address knows nothing
    const changeOfNodes = [
      { kind: 'responseLost', path: submissions, times: 1 } as const,
      refusal,
      forgetfulness,
    ];
    const faults = oneOf<Fault[]>([
      [disturbance],
      [disturbance],
      [disturbance],
      [refusal],
      [forgetfulness],
      changeOfNodes,
    ]);
    for (const fault of faults) await injectFault(fault);
  };

  /** What a screen does with the controller, and what it tells in the end. */
  async function pay(transferParams: TransactionRequest): Promise<Told> {
    const current = await life;
    const { account, ended, TransactionAuthController } = current;
    const cancelAfter = chance(0.2) ? upTo(120) : undefined;
    const doubleTap = chance(0.3);
    const isRead = chance(0.9); // or the app is locked by then
    const told = lives.run(
      current,
      () =>
        new Promise<Told>((tell) => {
          const controller = new TransactionAuthController();
          let asked = false;
          controller.subscribe(({ state, error, ledgerError, result }) => {
            if (!current.isAlive) return;
            const outcome = result?.outcome;
            if (outcome && !isRead) return tell({ outcome: 'nothing' });
            const failure = error ?? (ledgerError && result?.error);
            if (outcome) {
              tell({ outcome: outcome.status, id: outcome.transactionId });
              void current.acknowledgeOutcome(outcome);
            } else if (failure) tell({ outcome: 'failed', message: failure.message });
            if (state !== 'authenticating' || asked) return;
            asked = true;
            void controller.authenticateWithPin(PIN);
            if (doubleTap) void controller.authenticateWithPin(PIN);
          });
          void controller.initializeSigningFlow({ type: 'zun_transfer', account, transferParams });
          if (cancelAfter !== undefined)
            setTimeout(() => controller.cancel() && tell({ outcome: 'cancelled' }), cancelAfter);
        }),
    );
    return Promise.race([told, ended]);
  }

  const payments = Array.from({ length: PAYMENTS }, (_, i) => ({
    request: {
      from: sender.address,
      to: oneOf(recipients),
      amount: 10_000n + BigInt(i),
      networkId: oneOf(['zun-mainnet', 'algorand-mainnet'] as const),
    },
    wanted: chance(0.15) ? 2 : 1,
    sent: [] as string[],
    told: [] as Told[],
  }));

  const open = [...payments];
  const lane = async () => {
    for (let payment = open.shift(); payment; payment = open.shift()) {
      while (payment.sent.length < payment.wanted) {
        if (chance(0.5)) await randomTrouble();
        const told = await pay(payment.request);
        payment.told.push(told);
        // Old news is no payment, and "sent" must never be old news
        const isNews = told.outcome === 'sentEarlier' && !payment.sent.includes(told.id);
        if ('id' in told && (told.outcome === 'sent' || isNews)) payment.sent.push(told.id);
        else if (chance(0.2)) break;
      }
    }
  };
  const changingNetworks = (async () => {
    while (open.length > 0) {
      await new Promise((resolve) => setTimeout(resolve, upTo(120)));
      const { NetworkService } = await import('@/services/network/NetworkService');
      const networkId = oneOf(['zun-mainnet', 'algorand-mainnet'] as const);
      await NetworkService.getInstance().switchNetwork(networkId);
    }
  })();
  const restarting = (async () => {
    while (open.length > 0) {
      await new Promise((resolve) => setTimeout(resolve, 300 + upTo(900)));
      (await life).end();
      life = startApp();
    }
  })();
  await Promise.all(Array.from({ length: LANES }, lane));
  await restarting;
  await changingNetworks;
  await new Promise((resolve) => setTimeout(resolve, 100));
  clearInterval(time);

  const wrong: object[] = [];
  for (const { request, sent, told } of payments) {
    const chain = request.networkId === 'zun-mainnet' ? zun : algorand;
    const made = chain.history
      .of(sender.address)
      .filter(({ txn }) => txn.payment?.amount === request.amount)
      .map(({ id }) => id);
    // Only "not known" and silence leave it open; a cancelled attempt says nothing of an earlier one
    const last = told.filter(({ outcome }) => outcome !== 'cancelled').at(-1)?.outcome;
    const mayBeMore = last === 'unknown' || last === 'nothing';
    const untold = made.filter((id) => !sent.includes(id));
    const isRight =
      new Set(sent).size === sent.length &&
      sent.every((id) => made.includes(id)) &&
      untold.length <= (mayBeMore ? 1 : 0);
    if (!isRight) wrong.push({ amount: request.amount, told, sent, made });
  }
  expect(wrong).toEqual([]);
}, 60_000);
