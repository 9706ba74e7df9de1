import type { Transaction } from 'algosdk';

import { createAsset } from '~/devnet/actions';
import { decodeGroup } from '~/devnet/chain/wire';
import type { Fault } from '~/devnet/http/faults';
import { randomFrom } from '~/tests/support/randomFrom';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { KeyregParams, SigningRequest } from '@/services/transactions/types';
import type { SendOutcome } from './tell/outcome';

/**
 * Rekeyings, key registrations, opt-ins and opt-outs of one account, in random order, with network faults, nodes that drop
 * what they have accepted or send it on much later, restarts, and a second phone with the same keys. People press the button
 * until the app says that it is done, or they change their minds. Then the account must be as they wanted last, and stay so,
 * and nothing may have been registered in vain.
 */
const SEED = Number(process.env.SEED ?? 3);
const CHANGES = 60;
const networkId = 'zun-mainnet' as const;
const journalKey = 'zun_send_journal';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));
jest.mock('algosdk', () => {
  const cache = globalThis as { algosdk?: object };
  return (cache.algosdk ??= jest.requireActual('algosdk'));
});

const { running, account, injectFault } = walletOnDevnet('alice', 'bob', 'carol');
const clearFaults = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });

const startApp = async () => ({
  ...(await import('@/platform/adapters')),
  ...(await import('@/services/transactions/requests')),
  ...(await import('@/services/transactions/holdings/asaOptIn')),
  ...(await import('@/services/transactions/holdings/asaOptOut')),
  ...(await import('./finishTransaction')),
  ...(await import('./tell/outcome')),
  ...(await import('./sendOnce')),
  ...(await import('./prepare/prepareRequest')),
});
type App = Awaited<ReturnType<typeof startApp>>;

interface Change {
  name: string;
  /** What it changes. Only the last change of the same thing counts. */
  thing: 'auth address' | 'participation' | 'holding';
  isDone: () => boolean;
  press: (app: App) => Promise<SendOutcome>;
}

test(`what is called done is so, and nothing is changed in vain (seed ${SEED})`, async () => {
  const { chance, upTo, oneOf } = randomFrom(SEED);
  const { zun: chain } = running.devnet.world.chains;
  // Rounds pass as soon as somebody waits for them
  jest.spyOn(chain, 'waitForRoundAfter').mockImplementation(async () => chain.advance());
  const { address } = account('alice');
  const assetId = createAsset(chain, {
    name: 'Thing',
    unitName: 'THG',
    decimals: 2,
    total: 1000n,
  });
  const readState = () => {
    const { authAddress = address, participation } = chain.ledger.accounts.get(address)!;
    const isHolding = chain.ledger.holdings.of(address).has(assetId);
    return { authAddress, voteKey: participation?.voteKey[0], isHolding };
  };

  /** Any node can send it on to the others, as long as it is valid. */
  const handedIn: Uint8Array[] = [];
  /** Two phones don't know of each other's changes, so only those since the last switch are sent on late. */
  let firstLate = 0;
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementation((url, options) => {
    if (String(url).endsWith('/v2/transactions') && options?.method === 'POST')
      handedIn.push(new Uint8Array(options.body as Uint8Array));
    return fetch(url, options);
  });
  const leaseOf = (txn: Transaction) => Buffer.from(txn.lease!).toString('hex');
  /** To keep the present state, a change that is still on its way must be prevented. */
  const preventsAnother = () => {
    const lease = leaseOf(chain.history.of(address).at(-1)!.txn);
    const all = handedIn.map((body) => decodeGroup(body)[0]!.txn);
    return new Set(all.filter((txn) => leaseOf(txn) === lease).map((txn) => txn.txID())).size > 1;
  };

  const log: string[] = [];
  let state = JSON.stringify(readState());
  let sent = chain.history.of(address).length;
  chain.roundListeners.add(() => {
    const before = state;
    state = JSON.stringify(readState());
    if (chain.history.of(address).length === sent) return;
    sent++;
    log.push(state === before && !preventsAnother() ? 'IN VAIN' : `    ${state}`);
  });

  const request =
    (summary: string, rest: Pick<SigningRequest, 'type' | 'keyregParams' | 'rekeyParams'>) =>
    async (app: App) => {
      const sending = app.toSendRequest({
        ...rest,
        summary,
        account: account('alice'),
        networkId,
      })!;
      const preparation = await app.prepareRequest(sending).catch(() => undefined);
      return preparation?.obstacle ?? app.sendOnce(sending, { address, pin: PIN });
    };
  const register = (name: string, byte?: number): Change => {
    const [voteKey, stateProofKey] = [32, 64].map(
      (length) => byte && new Uint8Array(length).fill(byte),
    );
    const validity = { voteFirst: 1, voteLast: 3_000_000, voteKeyDilution: 1733 };
    const keys = byte && { voteKey, selectionKey: voteKey, stateProofKey, ...validity };
    const keyregParams = { address, networkId, nonParticipation: false, ...keys } as KeyregParams;
    const isDone = () => readState().voteKey === byte;
    const press = request(name, { type: 'keyreg', keyregParams });
    return { name, thing: 'participation', isDone, press };
  };
  const rekey = (person: string): Change => {
    const name = `rekey to ${person}`;
    const rekeyToAddress = account(person).address;
    const from = { fromAddress: address, networkId };
    const isDone = () => readState().authAddress === rekeyToAddress;
    const press = request(
      name,
      rekeyToAddress === address
        ? { type: 'rekey_reverse', rekeyParams: from }
        : { type: 'rekey', rekeyParams: { ...from, rekeyToAddress } },
    );
    return { name, thing: 'auth address', isDone, press };
  };
  const hold = (isWanted: boolean): Change => ({
    name: `${isWanted ? 'add' : 'remove'} asset ${assetId}`,
    thing: 'holding',
    isDone: () => readState().isHolding === isWanted,
    press: (app) =>
      app[isWanted ? 'submitAsaOptIn' : 'submitAsaOptOut'](assetId, address, networkId, PIN).catch(
        (error) => {
          if (!/^(Already|Not) opted into/.test(error.message)) throw error;
          return { status: 'inEffect', transactionId: '' };
        },
      ),
  });
  const changes = [
    register('online', 1),
    register('online with new keys', 2),
    register('offline'),
    ...['alice', 'bob', 'carol'].map(rekey),
    hold(true),
    hold(false),
  ];

  const submissions = '*/algod/v2/transactions';
  const injectFaults = async () => {
    const times = 1 + upTo(3);
    const lost: Fault = { kind: 'responseLost', path: submissions, times: 1 };
    const status = oneOf([400, 403, 503]);
    const refusal: Fault = { kind: 'status', path: submissions, status, times };
    const notFound: Fault = {
      kind: 'status',
      path: '*/pending/*',
      status: 404,
      times: 3 * times,
    };
    const kind = oneOf(['dropped', 'responseLost'] as const);
    const any: Fault = { kind, path: oneOf([submissions, '*/algod/*', '*/indexer/*']), times };
    const gateway: Fault = { kind: 'status', status: 200, path: '*/algod/*', times };
    const faults = [
      [gateway],
      [any],
      [any],
      [refusal],
      [notFound],
      [lost, notFound],
      [lost, refusal, notFound],
    ];
    for (const fault of oneOf(faults)) await injectFault(fault);
  };
  const sendOnLate = () => {
    try {
      const late = handedIn.slice(firstLate);
      if (late.length > 0) chain.submit(decodeGroup(oneOf(late)));
    } catch {
      // It can't be confirmed any more
    }
  };
  const endCongestion = () => {
    if (chance(0.4)) chain.pool.groups = []; // it has dropped what it had accepted
    chain.isCongested = false;
  };

  let app = await startApp();
  let phone = 0;
  const journals: (string | null)[] = [null, null];
  const { now } = Date;
  /** Nobody uses both phones within the same minute. */
  let minutes = 0;
  jest.spyOn(Date, 'now').mockImplementation(() => now() + minutes * 60_000);
  const restart = async (next: number) => {
    journals[phone] = await app.storage.getItem(journalKey);
    if (phone !== next) {
      firstLate = handedIn.length;
      minutes++;
    }
    phone = next;
    jest.resetModules();
    app = await startApp();
    await app.storage.setItem(journalKey, journals[phone] ?? '[]');
  };

  /** Returns false if the user has given up. */
  async function achieve({ name, press }: Change): Promise<boolean> {
    let last: SendOutcome | undefined;
    for (let taps = 0; taps < 25; taps++) {
      await clearFaults();
      if (chance(0.4)) await injectFaults();
      if (chance(0.2)) chain.isCongested = true;
      else if (chance(0.5)) endCongestion();
      const pressed =
        last && app.isUnclear(last) ? app.finishTransaction(last.transactionId) : press(app);
      const outcome: SendOutcome | undefined = await pressed.catch(
        (error) => void log.push(`  ${error}`),
      );
      if (outcome) log.push(`  ${JSON.stringify(outcome)}`);
      if (outcome?.status === 'inEffect' || outcome?.status === 'confirmed') return true;
      const hasLeft = chance(0.3);
      last = hasLeft ? undefined : outcome;
      if (chance(0.1)) await restart(phone);
      if (chance(0.2)) sendOnLate();
      if (chance(0.1)) return false;
    }
    throw new Error('It never ends');
  }

  try {
    const achieved = new Map<Change['thing'], Change>();
    for (let i = 0; i < CHANGES; i++) {
      const change = oneOf(changes);
      achieved.delete(change.thing);
      log.push(`phone ${phone}: ${change.name}${change.isDone() ? ' (is so already)' : ''}`);
      const isSaidToBeDone = await achieve(change);
      if (isSaidToBeDone && !change.isDone()) throw new Error('It isn’t done');
      endCongestion();
      if (isSaidToBeDone) achieved.set(change.thing, change);
      sendOnLate();
      const undone = [...achieved.values()].find(({ isDone }) => !isDone());
      if (undone) throw new Error(`It was undone later: ${undone.name}`);
      if (log.includes('IN VAIN')) throw new Error('Something was sent in vain');
      if (chance(0.2)) chain.advance(oneOf([1, 300, 1001]));
      if (chance(0.1)) await restart(1 - phone);
    }
  } catch (error) {
    throw new Error([String(error), ...log.slice(-40)].join('\n'));
  }
});

test('an account that is online goes online again only for the rewards, and only once', async () => {
  const { toSendRequest, sendOnce } = await startApp();
  const { address } = account('alice');
  const [voteKey, stateProofKey] = [32, 64].map((length) => new Uint8Array(length).fill(9));
  const validity = { voteFirst: 1, voteLast: 3_000_000, voteKeyDilution: 1733 };
  const keys = { voteKey, selectionKey: voteKey, stateProofKey, ...validity };
  const goOnline = async (fee?: number) => {
    const keyregParams = { address, networkId, nonParticipation: false, fee, ...keys } as const;
    const request = { type: 'keyreg', account: account('alice'), networkId, keyregParams } as const;
    return (await sendOnce(toSendRequest(request)!, { address, pin: PIN })).status;
  };
  const outcomes = [];
  for (const fee of [undefined, undefined, 2_000_000, 2_000_000, undefined])
    outcomes.push(await goOnline(fee));
  expect(outcomes).toEqual(['confirmed', 'inEffect', 'confirmed', 'inEffect', 'inEffect']);
});

describe('after a rekeying to Bob has not reached the network', () => {
  const chain = () => running.devnet.world.chains.zun;
  const signer = () => chain().ledger.authAddress(account('alice').address);
  const rekey = async (name: string, onTransactionId?: () => Promise<void>) => {
    const { toSendRequest, sendOnce } = await startApp();
    const { address } = account('alice');
    const rekeyToAddress = account(name).address;
    const from = { fromAddress: address, networkId };
    const rekeying =
      name === 'alice'
        ? ({ type: 'rekey_reverse', rekeyParams: from } as const)
        : ({ type: 'rekey', rekeyParams: { ...from, rekeyToAddress } } as const);
    const request = { ...rekeying, account: account('alice'), networkId, summary: `to ${name}` };
    return sendOnce(toSendRequest(request)!, { address, pin: PIN, callbacks: { onTransactionId } });
  };
  /** The outcome is unclear, as the node is too busy. */
  async function rekeyInVain(name: string): Promise<string> {
    const submissions = { path: '*/algod/v2/transactions', method: 'POST' };
    await injectFault({ ...submissions, kind: 'status', status: 503 });
    const { transactionId, status } = await rekey(name);
    expect(status).toBe('unknown');
    await clearFaults();
    return transactionId;
  }
  /** A node that has it after all sends it on. */
  let sendOn: () => Promise<void>;

  beforeEach(async () => {
    await rekey('alice');
    const transactionId = await rekeyInVain('bob');
    const { journal } = await import('./journal/journal');
    const { NetworkService } = await import('@/services/network/NetworkService');
    const { signed } = (await journal.findById(transactionId))!;
    sendOn = async () => {
      const sending = NetworkService.getInstance(networkId).sendRawTransaction(
        signed.map((member) => new Uint8Array(Buffer.from(member, 'base64'))),
      );
      await sending.catch(() => undefined);
    };
  });

  test.each(['carol', 'alice'])(
    'whoever chooses %s instead gets that, and Bob’s key can’t follow',
    async (name) => {
      expect(await rekey(name)).toMatchObject({ status: 'confirmed', summary: `to ${name}` });
      await sendOn();
      expect(signer()).toBe(account(name).address);
    },
  );

  test.each([false, true])(
    'if it arrives before the next one (seen by the wallet: %s), the outcome names it, and asking again gives Carol',
    async (isSeen) => {
      const { findOpenPayments } = await import('./lookUp/openPayments');
      const arrive = async () => {
        await sendOn();
        if (isSeen) await findOpenPayments(account('alice').address, networkId);
      };
      expect(await rekey('carol', arrive)).toMatchObject({
        status: 'overtaken',
        summary: 'to bob',
      });
      expect(signer()).toBe(account('bob').address);
      expect(await rekey('carol')).toMatchObject({ status: 'confirmed' });
      expect(signer()).toBe(account('carol').address);
    },
  );

  test('if it arrives before one to Carol does, whoever finishes that is told so', async () => {
    const transactionId = await rekeyInVain('carol');
    await sendOn();
    const { findOpenPayments } = await import('./lookUp/openPayments');
    await findOpenPayments(account('alice').address, networkId); // notes it
    const { finishTransaction } = await startApp();
    const overtaken = { status: 'overtaken', summary: 'to bob' };
    expect(await finishTransaction(transactionId)).toMatchObject(overtaken);
  });

  test('whoever finishes one to Carol, and stops waiting while Bob’s is on its way, is not told that it was sent', async () => {
    const transactionId = await rekeyInVain('carol');
    chain().isCongested = true;
    await sendOn();
    const stop = new AbortController();
    const { NetworkService } = await import('@/services/network/NetworkService');
    jest.spyOn(NetworkService.prototype, 'waitForConfirmation').mockImplementationOnce(() => {
      stop.abort();
      return new Promise(() => {});
    });
    const { finishTransaction } = await startApp();
    const { status } = await finishTransaction(transactionId, stop.signal);
    chain().isCongested = false;
    expect(status).toBe('unknown');
  });

  test('shortly before it expires, the next one has to wait for that', async () => {
    chain().advance(390);
    const { status, until } = await rekey('carol');
    expect(status).toBe('overtaken');
    expect(until! - Date.now()).toBeLessThan(100_000);
    chain().advance(20);
    expect(await rekey('carol')).toMatchObject({ status: 'confirmed' });
  });
});

test('a rekeying can be reversed at once, although a node that is behind doesn’t know of it yet', async () => {
  const { toSendRequest, sendOnce } = await startApp();
  const { address: fromAddress } = account('bob');
  const rekeyParams = { fromAddress, rekeyToAddress: account('carol').address, networkId };
  const send = (type: 'rekey' | 'rekey_reverse') =>
    sendOnce(toSendRequest({ type, account: account('bob'), networkId, rekeyParams })!, {
      address: fromAddress,
      pin: PIN,
    });
  const signer = () => running.devnet.world.chains.zun.ledger.authAddress(fromAddress);
  const { NetworkService } = await import('@/services/network/NetworkService');
  const before = await NetworkService.getInstance(networkId).getNodeAccount(fromAddress);
  await send('rekey');
  expect(signer()).toBe(rekeyParams.rekeyToAddress);
  jest.spyOn(NetworkService.prototype, 'getNodeAccount').mockResolvedValue(before);
  expect(await send('rekey_reverse')).toMatchObject({ status: 'confirmed' });
  expect(signer()).toBe(fromAddress);
});

test('a change is not paid for twice if an equal one is confirmed while it is built', async () => {
  const { toSendRequest, sendOnce } = await startApp();
  const { address } = account('alice');
  const { address: rekeyToAddress } = account('carol');
  const fromAddress = address;
  const request = toSendRequest({
    type: 'rekey',
    account: account('alice'),
    networkId,
    rekeyParams: { fromAddress, rekeyToAddress, networkId },
  })!;
  const back = { type: 'rekey_reverse', account: account('alice'), networkId } as const;
  await sendOnce(toSendRequest({ ...back, rekeyParams: { fromAddress, networkId } })!, {
    address,
    pin: PIN,
  });
  const sent = () => running.devnet.world.chains.zun.history.of(address).length;
  const before = sent();
  const build = async () => {
    expect(await sendOnce(request, { address, pin: PIN })).toMatchObject({ status: 'confirmed' });
    return request.build();
  };
  const second = await sendOnce({ ...request, build }, { address, pin: PIN });
  expect(second).toMatchObject({ status: 'confirmed', sentAt: expect.any(Number) });
  expect(sent()).toBe(before + 1);
});
