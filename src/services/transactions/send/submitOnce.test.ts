import { assignGroupID, bytesToBase64, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import type { Fault } from '~/devnet/http/faults';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { SigningCallbacks } from '@/services/transactions/types';
import { isSent, type SendOutcome } from './tell/outcome';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

const { running, account, injectFault } = walletOnDevnet('alice', 'carol');
const [alice, bob] = [person('alice'), person('bob')];
const networkId = 'zun-mainnet';

const start = async () => ({
  ...(await import('@/services/transactions/TransactionService')),
  ...(await import('@/services/transactions/paymentLimits')),
  ...(await import('@/services/authorisation/TransactionAuthController')),
  ...(await import('./journal/journal')),
  ...(await import('./lookUp/openPayments')),
  ...(await import('./signedGroups')),
  ...(await import('./finishTransaction')),
});
let app: Awaited<ReturnType<typeof start>>;
async function restart() {
  jest.resetModules();
  app = await start();
}
beforeAll(async () => void (app = await start()));

let amount = 7000n;
beforeEach(() => void amount++);

const chain = () => running.devnet.world.chains.zun;
const transfer = () => ({ from: alice.address, to: bob.address, amount });
const pay = (callbacks?: SigningCallbacks) =>
  app.TransactionService.sendTransaction(transfer(), account('alice'), PIN, callbacks);
const paid = () =>
  chain()
    .history.of(alice.address)
    .filter(({ txn }) => txn.payment?.amount === amount)
    .map(({ id }) => id);

const submissions = '*/algod/v2/transactions';
const responseLost: Fault = { path: submissions, kind: 'responseLost', times: 1 };
const refusing = (status: number): Fault => ({ path: submissions, kind: 'status', status });
const transactionNotFound: Fault[] = [
  { path: '*/pending/*', kind: 'status', status: 404 },
  { path: '*/indexer/v2/transactions', kind: 'status', status: 404 },
];
const outcomeUnknown = [responseLost, refusing(503), ...transactionNotFound];

async function during<T>(faults: Fault[], work: () => Promise<T>): Promise<T> {
  for (const fault of faults) await injectFault(fault);
  return work().finally(() => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' }));
}

function abortOnceSubmitted(): SigningCallbacks {
  const stop = new AbortController();
  return { signal: stop.signal, onNetworkSubmit: () => stop.abort() };
}

/** Resolves once the submission, which continues in the background, has ended. */
async function confirmed({ transactionId }: SendOutcome): Promise<void> {
  while ((await app.journal.findById(transactionId))?.status !== 'confirmed')
    await new Promise((resolve) => setTimeout(resolve, 10));
}

test.each([
  ["a gateway's refusal", 403],
  ["another node's refusal", 400],
])(
  'after a lost response, %s is not reported as a failure, and the next request names the first one a month later',
  async (_, status) => {
    const first = await during([responseLost, refusing(status), ...transactionNotFound], pay);
    expect(first.status).toBe('unknown');
    await restart();
    chain().advance(1001); // the chain no longer refuses a second one
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 30 * 24 * 3_600_000);
    const { transactionId } = first;
    expect(await pay()).toMatchObject({ status: 'confirmed', isEarlier: true, transactionId });
    expect(paid()).toEqual([transactionId]);
  },
);

test.each<[string, Fault]>([
  ['is answered with 429', { path: '*/pending/*', kind: 'status', status: 429 }],
  ['is answered with 503', { path: '*/pending/*', kind: 'status', status: 503 }],
  ['is not answered', { path: '*/algod/*', method: 'GET', kind: 'dropped' }],
])(
  'what a busy node refuses may have arrived if the look-up %s, and an equal payment an hour later is asked about',
  async (_, fault) => {
    const { NetworkService } = await import('@/services/network/NetworkService');
    const { SubmissionError } = await import('@/services/network/node/SubmissionError');
    const { sendRawTransaction } = NetworkService.prototype;
    // The phone repeats the request by itself, and by then the fee has risen
    const submission = jest
      .spyOn(NetworkService.prototype, 'sendRawTransaction')
      .mockImplementation(async function (this: never, signed) {
        await sendRawTransaction.call(this, signed).catch(() => undefined);
        await injectFault(fault);
        throw new SubmissionError('fee {1000} below threshold 2000', 'refused', '');
      });
    const first = await during([], pay);
    expect(first).toMatchObject({ status: 'unknown', refusal: 'fee {1000} below threshold 2000' });
    submission.mockRestore();
    await restart();
    chain().advance(1001);
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
    const { transactionId } = first;
    expect(await pay()).toMatchObject({ status: 'confirmed', isEarlier: true, transactionId });
    expect(paid()).toEqual([transactionId]);
  },
);

test('a payment that was refused and arrives after all is not made again without a question', async () => {
  let kept: Uint8Array | Uint8Array[] = [];
  const { NetworkService } = await import('@/services/network/NetworkService');
  const { SubmissionError } = await import('@/services/network/node/SubmissionError');
  const submission = jest
    .spyOn(NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async (signed) => {
      kept = signed;
      throw new SubmissionError('reached capacity', 'refused', '');
    });
  const first = await pay();
  expect(first.status).toBe('refused');
  submission.mockRestore();
  await NetworkService.getInstance().sendRawTransaction(kept);
  chain().advance(1001);
  const { transactionId } = first;
  expect(await pay()).toMatchObject({ status: 'confirmed', isEarlier: true, transactionId });
});

test('a refused payment that is made again within seconds may have the same id, and doesn’t hold back others for ever', async () => {
  const { transferOf } = await import('@/services/transactions/requests');
  const { sendOnce } = await import('./sendOnce');
  const request = transferOf(transfer());
  const built = await request.build();
  const send = () =>
    sendOnce({ ...request, build: async () => built }, { address: alice.address, pin: PIN });
  const first = await during([refusing(400)], send);
  const second = await during([refusing(503)], send);
  expect([first.status, second.status]).toEqual(['refused', 'unknown']);
  expect(second.transactionId).toBe(first.transactionId);
  chain().advance(1001);
  expect(isSent(await pay())).toBe(true);
});

test('whoever cancels right after signing pays nothing', async () => {
  const stop = new AbortController();
  const cancelled = pay({ signal: stop.signal, onTransactionId: () => stop.abort() });
  await expect(cancelled).rejects.toThrow('cancelled by user');
  expect(paid()).toEqual([]);
  expect(isSent(await pay())).toBe(true);
});

test('two equal requests at the same time make one payment, which is reported as sent once', async () => {
  const outcomes = await Promise.all([pay(), pay()]);
  const [transactionId] = paid();
  expect(outcomes.filter(isSent)).toMatchObject([{ transactionId }]);
  // Whether that one is confirmed by then is up to chance
  expect(outcomes.filter(({ isEarlier }) => isEarlier)).toMatchObject([{ transactionId }]);
  expect(paid()).toHaveLength(1);
});

test.each<[string, Fault[], object]>([
  ['it is still possible', [], { until: expect.any(Number) }],
  ['that can’t be checked', [{ path: '*', kind: 'dropped' }], {}],
])(
  'an unclear payment is named before anything is signed, also if %s',
  async (_, faults, known) => {
    const first = await during([refusing(503)], pay);
    const onTransactionId = jest.fn();
    expect(await during(faults, () => pay({ onTransactionId }))).toMatchObject({
      status: 'unknown',
      isEarlier: true,
      transactionId: first.transactionId,
      ...known,
    });
    expect(onTransactionId).not.toHaveBeenCalled();
    expect(paid()).toEqual([]);
  },
);

test.each<[string, number, object, number]>([
  ['submits it', 0, { status: 'confirmed' }, 1],
  ['says so if it has expired', 1001, { status: 'expired' }, 0],
])('finishing a payment that never arrived %s', async (_, rounds, outcome, payments) => {
  const first = await during([refusing(503)], pay);
  await restart();
  for (let i = 0; i < rounds; i++) chain().advance();
  const { transactionId } = first;
  expect(await app.finishTransaction(first.transactionId)).toMatchObject({
    ...outcome,
    transactionId,
  });
  expect(paid()).toHaveLength(payments);
  expect(isSent(await pay())).toBe(!payments);
});

test('a refusal while a payment is finished is not final, as the first attempt may have arrived', async () => {
  const first = await during([refusing(503)], pay);
  const finish = () => app.finishTransaction(first.transactionId);
  expect(await during([refusing(400)], finish)).toMatchObject({ status: 'unknown' });
  expect(await finish()).toMatchObject({ status: 'confirmed', transactionId: first.transactionId });
});

test('after a refused payment is submitted again and no node answers, nobody knows whether it was sent', async () => {
  const { transactionId, status } = await during([refusing(400)], pay);
  expect(status).toBe('refused');
  const finish = () => app.finishTransaction(transactionId);
  expect(await during([refusing(503)], finish)).toMatchObject({ status: 'unknown' });
});

test('if the phone repeats a request by itself and the indexer lags, the first payment is not taken for an earlier one', async () => {
  const { NetworkService } = await import('@/services/network/NetworkService');
  const { SubmissionError } = await import('@/services/network/node/SubmissionError');
  const { sendRawTransaction } = NetworkService.prototype;
  jest.spyOn(NetworkService.prototype, 'sendRawTransaction').mockImplementation(async function (
    this: never,
    signed,
  ) {
    await sendRawTransaction.call(this, signed).catch(() => undefined);
    throw new SubmissionError('using an overlapping lease', 'refused', '');
  });
  const notFound: Fault = { path: '*/pending/*', kind: 'status', status: 404 };
  const outcome = await during([notFound], pay);
  expect(outcome).toMatchObject({ status: 'confirmed' });
  amount++;
  const unclear = await during(transactionNotFound, pay);
  expect(unclear.status).toBe('unknown');
  expect(paid()).toEqual([unclear.transactionId]);
});

test('an equal payment of another phone that an earlier version has noted holds back others only until it expires', async () => {
  const { transactionId } = await during([refusing(503)], pay);
  const noted = await app.journal.findById(transactionId);
  const stored = { ...noted, status: undefined, state: 'taken', turn: 0, insteadOf: 'OWN' };
  const { storage } = await import('@/platform/adapters');
  await storage.setItem('zun_send_journal', JSON.stringify([stored]));
  await restart();
  chain().advance(1001);
  expect(isSent(await pay())).toBe(true);
});

test('an open payment is found on its own network until it is confirmed', async () => {
  const find = async (id: 'zun-mainnet' | 'algorand-mainnet' = networkId) =>
    (await app.findOpenPayments(alice.address, id)).filter(
      ({ transactionId }) => transactionId === first.transactionId,
    );
  const first = await during([refusing(503)], pay);
  const summary = `${Number(amount) / 1e6} ZUN to ${bob.address.slice(0, 6)}...${bob.address.slice(-4)}`;
  expect(await find()).toMatchObject([{ summary, status: 'unknown' }]);
  expect(await find('algorand-mainnet')).toEqual([]);
  await app.finishTransaction(first.transactionId);
  expect(await find()).toEqual([]);
});

test('a refusal of the first attempt is final, and the next request is a new payment', async () => {
  expect((await during([refusing(400)], pay)).status).toBe('refused');
  expect(isSent(await pay())).toBe(true);
});

test('shortly before a refused payment expires, the next equal one has to wait, and gets neither an outdated reason nor a contradiction', async () => {
  const overspend: Fault = { ...refusing(400), message: 'overspend' } as Fault;
  expect((await during([overspend], pay)).status).toBe('refused');
  chain().advance(380);
  const { describeOutcome } = await import('./tell/outcomeTexts');
  expect(describeOutcome(await pay()).message).toMatch(
    /^An earlier one was refused\. Nothing new was sent\. Make this one after \d+:/,
  );
  chain().advance(30);
  expect(isSent(await pay())).toBe(true);
});

test('a node that is behind does not make a payment expire', async () => {
  const { NetworkService } = await import('@/services/network/NetworkService');
  const { SubmissionError } = await import('@/services/network/node/SubmissionError');
  const { sendRawTransaction } = NetworkService.prototype;
  let kept: Uint8Array | Uint8Array[] = [];
  const node = jest
    .spyOn(NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async (signed) => {
      kept = signed;
      throw new SubmissionError('txn dead: round 100 outside of 101--501', 'refused', '');
    });
  const outcome = await pay();
  node.mockRestore();
  const { describeOutcome } = await import('./tell/outcomeTexts');
  expect(describeOutcome(outcome).message).toMatch('It will not be sent twice.');
  const find = async () => (await app.findOpenPayments(alice.address, networkId)).at(-1);
  expect(await find()).toMatchObject({ transactionId: outcome.transactionId });
  await sendRawTransaction.call(NetworkService.getInstance(), kept);
  expect(await pay()).toMatchObject({ status: 'confirmed', isEarlier: true });
});

test('a payment goes through although the node that gets it is a few rounds behind the one that named the round', async () => {
  await restart();
  const fields = { 'last-round': chain().lastRound + 5 };
  const ahead: Fault = { path: '*/transactions/params', kind: 'altered', fields };
  expect(await during([ahead], pay)).toMatchObject({ status: 'confirmed' });
});

test('an unclear payment is named after three seconds if no node answers', async () => {
  await during([refusing(503)], pay);
  const { transferOf } = await import('@/services/transactions/requests');
  const { prepareRequest } = await import('./prepare/prepareRequest');
  const request = transferOf(transfer());
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  const silence = jest.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}));
  const preparing = prepareRequest(request);
  await jest.advanceTimersByTimeAsync(3_000);
  jest.useRealTimers();
  expect(await preparing).toMatchObject({ obstacle: { status: 'unknown', isEarlier: true } });
  silence.mockRestore();
});

test('once a payment is confirmed, the balances of both accounts are loaded again', async () => {
  const { transactionHooks } = await import('@/services/transactions/transactionHooks');
  const reloaded = new Promise((resolve) => (transactionHooks.reloadBalances = resolve));
  await pay();
  expect(await reloaded).toEqual([alice.address, bob.address]);
  transactionHooks.reloadBalances = undefined;
});

describe('a node accepts a payment, but then drops it', () => {
  async function network() {
    const { NetworkService } = await import('@/services/network/NetworkService');
    const { SubmissionError } = await import('@/services/network/node/SubmissionError');
    const refusal = (reason: string) => new SubmissionError(reason, 'refused', '');
    return { service: NetworkService.prototype, refusal };
  }
  beforeEach(async () => {
    const { service, refusal } = await network();
    jest.spyOn(service, 'waitForConfirmation').mockRejectedValue(refusal('overspend'));
    chain().isCongested = true;
  });
  afterEach(() => void (chain().isCongested = false));

  const unknownToNextNode = (times: number): Fault[] => [
    responseLost,
    { path: '*/pending/*', kind: 'status', status: 404, times },
  ];

  async function payWithTakenLease() {
    const { service, refusal } = await network();
    const { sendRawTransaction } = service;
    jest.spyOn(service, 'sendRawTransaction').mockImplementation(async function (
      this: never,
      signed,
    ) {
      await sendRawTransaction.call(this, signed);
      throw refusal('using an overlapping lease');
    });
    return pay();
  }

  test.each<[string, 'refused' | 'unknown', () => Promise<SendOutcome>]>([
    ['no other node can have it', 'refused', () => pay()],
    [
      'an earlier attempt may have reached another one',
      'unknown',
      () => during(unknownToNextNode(1), pay),
    ],
    [
      'other nodes have refused it',
      'unknown',
      () => during([...unknownToNextNode(3), { ...refusing(403), times: 2 }], pay),
    ],
    ['its lease was taken by the same request', 'unknown', payWithTakenLease],
    [
      'it belongs to an earlier request',
      'unknown',
      async () => app.finishTransaction((await during(outcomeUnknown, pay)).transactionId),
    ],
  ])('if %s, it is %s', async (_, status, payOnce) => {
    expect(await payOnce()).toMatchObject({ status });
  });

  test('whoever stopped waiting and was told that it was sent has to finish it before an equal one', async () => {
    const { service, refusal } = await network();
    const stop = new AbortController();
    let drop = (_: Error) => {};
    jest.spyOn(service, 'waitForConfirmation').mockImplementationOnce(() => {
      stop.abort();
      return new Promise((_, reject) => (drop = reject));
    });
    const { transactionId, status } = await pay({ signal: stop.signal });
    expect(status).toBe('pending');
    chain().pool.groups = [];
    drop(refusal('overspend'));
    while ((await app.journal.findById(transactionId))?.status === 'pending')
      await new Promise((resolve) => setTimeout(resolve, 10));
    expect(await pay()).toMatchObject({ status: 'unknown', isEarlier: true, transactionId });
  });
});

test('each payment counts once towards the limits, even if its outcome was unknown at first', async () => {
  const counted = jest.spyOn(app.TransactionTracker, 'recordTransaction');
  const late = await during(outcomeUnknown, pay);
  await app.finishTransaction(late.transactionId);
  await pay();
  amount++;
  const prompt = await pay();
  expect(counted.mock.calls).toEqual(
    [late, prompt].map(({ transactionId }, i) => [
      transactionId,
      alice.address,
      bob.address,
      amount - 1n + BigInt(i),
    ]),
  );
});

test('aborting a slow submission returns the current outcome, and the submission continues', async () => {
  const slow: Fault = { path: submissions, kind: 'slow', ms: 500, times: 1 };
  const first = await during([slow], () => pay(abortOnceSubmitted()));
  expect(first.status).toBe('unknown');
  await confirmed(first);
  expect(paid()).toEqual([first.transactionId]);
});

test('a refusal after the user has stopped waiting is explained once they try again', async () => {
  const slow: Fault = { path: submissions, kind: 'slow', ms: 500, times: 1 };
  const mayNotPay = { ...transfer(), amount: 10n ** 15n };
  const { TransactionService, finishTransaction, journal } = app;
  const first = await during([slow], async () => {
    const outcome = await TransactionService.sendTransaction(
      mayNotPay,
      account('alice'),
      PIN,
      abortOnceSubmitted(),
    );
    while ((await journal.findById(outcome.transactionId))?.status === 'unknown')
      await new Promise((resolve) => setTimeout(resolve, 50));
    return outcome;
  });
  expect(first.status).toBe('unknown');
  expect(await finishTransaction(first.transactionId)).toMatchObject({
    status: 'refused',
    refusal: expect.stringContaining('overspend'),
  });
});

test('if the journal could not be stored, the user is not told that a retry is safe', async () => {
  const { storage } = await import('@/platform/adapters');
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk is full'));
  const notRecorded = await during(outcomeUnknown, pay);
  full.mockRestore();
  amount++;
  const recorded = await during(outcomeUnknown, pay);
  const { describeOutcome } = await import('./tell/outcomeTexts');
  expect(describeOutcome(notRecorded).message).toMatch('look in the explorer before');
  expect(describeOutcome(recorded).message).toMatch('never sends a second');
});

test.each([
  ['signing', true, 0],
  ['processing', false, 1],
])('cancelling while %s is possible: %s', async (phase, isAccepted, payments) => {
  const controller = new app.TransactionAuthController();
  const { unifiedSigner } = await import('@/services/authorisation/unifiedSigner');
  const signing = jest.spyOn(unifiedSigner, 'signTransaction');
  let answer: boolean | undefined;
  controller.subscribe(({ state }) => {
    if (state === phase) answer ??= controller.cancel();
  });
  const request = { account: account('alice'), transferParams: transfer() };
  await controller.initializeSigningFlow({ type: 'zun_transfer', ...request });
  await controller.authenticateWithPin(PIN);
  await signing.mock.results[0]!.value;
  expect([answer, paid().length]).toEqual([isAccepted, payments]);
  expect(controller.getState().state).toBe(isAccepted ? 'idle' : 'completed');
});

describe('a signed group', () => {
  const owner = { purpose: 'swap', address: alice.address, networkId } as const;
  let quotes = 0;

  /** Alice pays Bob and Bob pays her. Each quote has a different amount, and so other bytes. */
  async function quote(hisRounds = 1000n): Promise<string[]> {
    const suggestedParams = await running.NetworkService.getInstance().getSuggestedParams();
    const payment = (sender: string, receiver: string, amount: bigint | number, rounds = 1000n) =>
      makePaymentTxnWithSuggestedParamsFromObject({
        sender,
        receiver,
        amount,
        suggestedParams: {
          ...suggestedParams,
          lastValid: BigInt(suggestedParams.firstValid) + rounds,
        },
      });
    const [hers, his] = assignGroupID([
      payment(alice.address, bob.address, amount),
      payment(bob.address, alice.address, ++quotes, hisRounds),
    ]);
    return [hers!.signTxn(alice.secretKey), his!.signTxn(bob.secretKey)].map(bytesToBase64);
  }
  const swap = async (summary = `${++quotes} ZUN for UNIT`) =>
    app.submitSignedGroup({ ...owner, summary, content: summary, signed: await quote() });

  const find = (other = {}) => app.findEarlierGroup({ ...owner, ...other });

  test('is finished after a restart, and no other one is sent until then', async () => {
    const { transactionId } = await during([refusing(503)], () => swap('first'));
    await restart();
    expect(await find({ purpose: 'claim' })).toBeUndefined();
    expect(await find({ address: bob.address })).toBeUndefined();
    expect(await find({ networkId: 'algorand-mainnet' })).toBeUndefined();
    const first = { status: 'unknown', isEarlier: true, transactionId, summary: 'first' };
    expect(await find()).toMatchObject(first);
    expect(await swap('second')).toMatchObject(first);
    expect(paid()).toEqual([]);
    const finished = await app.finishTransaction(transactionId);
    expect(finished).toMatchObject({ status: 'confirmed', transactionId, summary: 'first' });
    expect(paid()).toEqual([transactionId]);
    expect(await find()).toBeUndefined();
    expect(await swap('second')).toMatchObject({ status: 'confirmed', summary: 'second' });
  });

  test('that a busy node has refused and another one has must be finished first, even if no look-up says so', async () => {
    const { NetworkService } = await import('@/services/network/NetworkService');
    const { SubmissionError } = await import('@/services/network/node/SubmissionError');
    const node = jest
      .spyOn(NetworkService.prototype, 'sendRawTransaction')
      .mockRejectedValue(new SubmissionError('reached capacity', 'refused', ''));
    expect(await swap('busy')).toMatchObject({ status: 'refused' });
    node.mockRestore();
    const busy = { ...owner, content: 'busy' };
    expect(await find(busy)).toBeUndefined();
    // The simulation of the next one says that the lease is taken
    expect(await app.noteEarlierArrived(busy)).toBe(true);
    const silent: Fault = { path: '*', kind: 'dropped' };
    const unclear = { status: 'pending', isEarlier: true, summary: 'busy' };
    expect(await during([silent], () => find(busy))).toMatchObject(unclear);
    expect(await app.noteEarlierArrived({ ...owner, content: 'another' })).toBe(false);
  });

  test('is submitted even if the caller stops waiting', async () => {
    const slow: Fault = { path: submissions, kind: 'slow', ms: 500, times: 1 };
    const signed = await quote();
    const callbacks = abortOnceSubmitted();
    const first = await during([slow], () =>
      app.submitSignedGroup({ ...owner, content: 'slow', signed, callbacks }),
    );
    expect(first.status).toBe('unknown');
    await confirmed(first);
    expect(paid()).toEqual([first.transactionId]);
  });

  test('prevents others only until the first of its transactions has expired', async () => {
    const signed = await quote(10n);
    const group = { ...owner, content: 'expires soon', signed };
    const unclear = await during([refusing(503)], () => app.submitSignedGroup(group));
    for (let i = 0; i < 11; i++) chain().advance();
    expect(await find()).toBeUndefined();
    expect(await app.finishTransaction(unclear.transactionId)).toMatchObject({ status: 'expired' });
  });

  test('is only given up once it can no longer be confirmed, and then holds back no equal one either', async () => {
    const unclear = await during([refusing(503)], () => swap('given up'));
    const { transactionId } = unclear;
    expect(await app.giveUpGroup(transactionId)).toBeGreaterThan(900);
    const fields = { 'last-round': 10 ** 9 };
    await during([{ path: '*/algod/v2/status', kind: 'altered', fields }], () =>
      expect(app.giveUpGroup(transactionId)).rejects.toThrow('another round'),
    );
    expect(await find()).toMatchObject({ status: 'unknown', isEarlier: true });
    for (let i = 0; i < 1001; i++) chain().advance();
    await during([{ path: '*/indexer/*', kind: 'status', status: 503 }], async () => {
      const unknown = await find();
      expect(unknown).toMatchObject({ status: 'unknown' });
      expect(unknown).not.toHaveProperty('until');
      expect(await app.giveUpGroup(transactionId)).toBe(0);
      expect(await find()).toBeUndefined();
      expect(await swap('given up')).toMatchObject({ status: 'confirmed' });
    });
  });

  test('that has gone through can’t be given up', async () => {
    const { transactionId } = await during(outcomeUnknown, () => swap());
    expect(await app.giveUpGroup(transactionId)).toMatchObject({
      status: 'confirmed',
      transactionId,
    });
  });

  test('is only repeated for whoever says so, and others are not held back', async () => {
    const first = await swap('1 ZUN for UNIT');
    expect(await swap('2 ZUN for UNIT')).toMatchObject({ status: 'confirmed' });
    const earlier = { status: 'confirmed', isEarlier: true, transactionId: first.transactionId };
    const equal = { ...owner, content: '1 ZUN for UNIT' };
    expect(await find(equal)).toMatchObject(earlier);
    expect(await swap('1 ZUN for UNIT')).toMatchObject(earlier);
    const signed = await quote();
    expect(
      await app.submitSignedGroup({ ...equal, repeats: first.transactionId, signed }),
    ).toMatchObject({ status: 'confirmed' });
  });

  test('is listed as open until it is confirmed, and as unknown while that cannot be looked up', async () => {
    const signed = await quote();
    const outcome = await app.submitSignedGroup({ ...owner, purpose: 'claim', signed });
    expect(outcome).toMatchObject({ status: 'pending' });
    const findOpen = async () =>
      (await app.findOpenPayments(alice.address, networkId)).filter(
        (payment) => payment.transactionId === outcome.transactionId,
      );
    expect(await during(transactionNotFound, findOpen)).toMatchObject([{ status: 'unknown' }]);
    const noConnection: Fault = { path: '*', kind: 'dropped' };
    expect(await during([noConnection], findOpen)).toMatchObject([{ status: undefined }]);
    expect(await findOpen()).toEqual([]);
    // Once known to be confirmed, it isn't looked up again
    expect(await during(transactionNotFound, findOpen)).toEqual([]);
  });

  test('of claims is followed by an equal one without a question, even if the first was unclear', async () => {
    const claim = async () =>
      app.submitSignedGroup({ ...owner, purpose: 'claim', summary: 'UNIT', signed: await quote() });
    const unclear = await during(outcomeUnknown, claim);
    expect(unclear).toMatchObject({ status: 'unknown' });
    const next = await claim();
    expect(next).toMatchObject({ status: 'pending' });
    expect(next.transactionId).not.toBe(unclear.transactionId);
  });

  test('is reported as sent earlier if the same bytes are submitted again', async () => {
    const group = { ...owner, signed: await quote() };
    await app.submitSignedGroup(group);
    expect(await app.submitSignedGroup(group)).toMatchObject({
      status: 'confirmed',
      isEarlier: true,
    });
  });

  async function deleteAccount() {
    (await import('@/services/reset/deleteDataWithAccounts')).deleteDataWithAccounts();
    const { MultiAccountWalletService } =
      await import('@/services/accounts/MultiAccountWalletService');
    await MultiAccountWalletService.deleteAccount(account('alice').id);
  }

  test.each([
    ['its account', deleteAccount],
    ['the wallet', async () => (await import('@/services/reset/resetWallet')).resetWallet()],
  ])('is removed with %s', async (_, remove) => {
    await during([refusing(503)], () => swap());
    await remove();
    expect(await find()).toBeUndefined();
  });
});
