import { base64ToBytes, bytesToBase64, TransactionType } from 'algosdk';

import { transaction } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { payment } from '~/tests/support/devnetTransactions';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { isSent, type SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { SigningCallbacks, TransactionRequest } from '@/services/transactions/types';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

const { running, account, injectFault } = walletOnDevnet('alice', 'savings');
const [alice, bob] = [person('alice').address, person('bob').address];
const UNIT = 420069;
const zun = () => running.devnet.world.chains.zun;
afterEach(() => void (zun().isCongested = false));

const madeEarlier = { status: 'confirmed', isEarlier: true };

let amount = 10_000n;
/** Each test pays another amount, as equal payments influence each other. */
const newPayment = (): TransactionRequest => ({ from: alice, to: bob, amount: ++amount });

async function services() {
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const { transferOf } = await import('@/services/transactions/requests');
  const { sendOnce } = await import('@/services/transactions/send/sendOnce');
  const { prepareRequest } = await import('./prepareRequest');
  const { finishTransaction } = await import('@/services/transactions/send/finishTransaction');
  const { journal } = await import('@/services/transactions/send/journal/journal');
  const pay = (request: TransactionRequest, callbacks?: SigningCallbacks) =>
    TransactionService.sendTransaction(request, account('alice'), PIN, callbacks);
  /** After the user has chosen "Send Again". */
  const repeat = (request: TransactionRequest, { transactionId }: SendOutcome) =>
    sendOnce({ ...transferOf(request), repeats: transactionId }, { address: alice, pin: PIN });
  const lookUp = (request: TransactionRequest) =>
    prepareRequest(transferOf(request)).then(({ obstacle }) => obstacle);
  return { journal, pay, repeat, lookUp, finishTransaction };
}

const paid = (sum: bigint) =>
  zun()
    .history.of(alice)
    .filter(({ txn }) => txn.payment?.amount === sum).length;

const HOUR_MS = 3_600_000;
afterEach(() => jest.restoreAllMocks());

/** The connection breaks before the payment is confirmed, which happens a moment later. */
const breakConnection = () =>
  jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValueOnce(new Error('Transaction not confirmed after 10 rounds'));

describe.each([true, false])('after a payment whose confirmation was seen (%p)', (isSeen) => {
  async function payOnce() {
    const app = await services();
    const request = newPayment();
    if (!isSeen) breakConnection();
    const first = await app.pay(request);
    expect(first).toMatchObject({ status: isSeen ? 'confirmed' : 'pending' });
    return { ...app, request, first };
  }

  test('an equal one is only made for whoever says so, each time', async () => {
    const { pay, lookUp, repeat, request, first } = await payOnce();
    const earlier = { ...madeEarlier, transactionId: first.transactionId };
    expect(await lookUp(request)).toMatchObject(earlier);
    expect(await pay(request)).toMatchObject(earlier);
    const second = await repeat(request, first);
    expect(isSent(second)).toBe(true);
    // A second tap on "Send Again" repeats the first payment, not the second one
    const { transactionId } = second;
    expect(await repeat(request, first)).toMatchObject({ ...madeEarlier, transactionId });
    expect(paid(request.amount)).toBe(2);
  });

  test.each([
    [23, false],
    [24, true],
  ])('an equal one after %d hours is made without a question: %s', async (hours, isMade) => {
    const { pay, request } = await payOnce();
    zun().advance(1001); // the chain no longer refuses a second one
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() + hours * HOUR_MS);
    expect(isSent(await pay(request))).toBe(isMade);
  });

  test.each([-48, 48])(
    'the chain refuses an equal one if the clock is %d hours wrong',
    async (hours) => {
      const { pay, request } = await payOnce();
      jest.spyOn(Date, 'now').mockReturnValue(Date.now() + hours * HOUR_MS);
      expect(await pay(request)).toMatchObject(madeEarlier);
      expect(paid(request.amount)).toBe(1);
    },
  );
});

test('a payment whose outcome was unknown is not asked about again after it was repeated', async () => {
  const { journal, pay, lookUp, repeat } = await services();
  const request = newPayment();
  const node = jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockRejectedValue(new SubmissionError('Service unavailable', 'unanswered', ''));
  const first = await pay(request);
  node.mockRestore();
  expect(first).toMatchObject({ status: 'unknown' });
  const { signed } = (await journal.findById(first.transactionId))!;
  await running.NetworkService.getInstance().sendRawTransaction(signed.map(base64ToBytes));
  const day = 24 * HOUR_MS;
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 30 * day);
  zun().advance(1001);
  expect(await lookUp(request)).toMatchObject(madeEarlier);
  expect(isSent(await repeat(request, first))).toBe(true);
  clock.mockReturnValue(Date.now() + 30 * day);
  await pay(newPayment()); // the journal drops what is old
  expect(await lookUp(request)).toBeUndefined();
});

test('looking at the open payments changes nothing for the next one', async () => {
  const { pay } = await services();
  const { findOpenPayments } = await import('@/services/transactions/send/lookUp/openPayments');
  const request = newPayment();
  breakConnection();
  await pay(request);
  zun().advance();
  expect(await findOpenPayments(alice, 'zun-mainnet')).toEqual([]);
  expect(await pay(request)).toMatchObject(madeEarlier);
});

test.each(['is pending', 'is confirmed'])(
  'an equal payment from another phone, which %s, is reported instead of paying again',
  async (state) => {
    const { journal, pay, repeat, finishTransaction } = await services();
    const request = newPayment();
    zun().isCongested = state === 'is pending';
    const wait = jest.spyOn(running.NetworkService.prototype, 'waitForConfirmation');
    if (state === 'is pending') wait.mockRejectedValue(new Error('Not confirmed'));
    const { transactionId } = await pay(request);
    await journal.clear(); // this phone doesn't know it

    let second = await pay(request);
    wait.mockRestore();
    zun().isCongested = false;
    if (state === 'is pending') {
      expect(second.status).toBe('unknown');
      zun().advance();
      second = await finishTransaction(second.transactionId);
    }
    expect(second).toMatchObject({ ...madeEarlier, transactionId });
    expect(paid(request.amount)).toBe(1);
    expect(isSent(await repeat(request, second))).toBe(true);
    expect(paid(request.amount)).toBe(2);
  },
);

test('an equal payment from another phone that the network has dropped can be finished here, too', async () => {
  const { journal, pay, finishTransaction } = await services();
  const request = newPayment();
  zun().isCongested = true;
  const wait = jest.spyOn(running.NetworkService.prototype, 'waitForConfirmation');
  wait.mockRejectedValue(new Error('Not confirmed'));
  await pay(request);
  await journal.clear(); // this phone doesn't know it
  const { transactionId, status } = await pay(request);
  expect(status).toBe('unknown');
  zun().pool.groups = [];
  zun().isCongested = false;
  wait.mockRestore();
  expect(await finishTransaction(transactionId)).toMatchObject({ status: 'confirmed' });
  expect(paid(request.amount)).toBe(1);
});

test.each([
  ['at once', 0],
  ['after it has expired', 1001],
])(
  'a payment that never arrived is not made %s if another phone has made an equal one',
  async (_, rounds) => {
    const { journal, pay } = await services();
    const request = newPayment();
    const node = jest
      .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
      .mockRejectedValue(new SubmissionError('Service unavailable', 'unanswered', ''));
    expect(await pay(request)).toMatchObject({ status: 'unknown' });
    node.mockRestore();
    const [entry] = (await journal.findAll()).slice(-1);
    await journal.clear();
    const onOtherPhone = await pay(request);
    expect(isSent(onOtherPhone)).toBe(true);
    await journal.clear();
    await journal.add(entry!);
    zun().advance(rounds);

    const { transactionId } = onOtherPhone;
    expect(await pay(request)).toMatchObject({ ...madeEarlier, transactionId });
    expect(await journal.findById(entry!.transactionId)).toMatchObject({ status: 'expired' });
    expect(paid(request.amount)).toBe(1);
  },
);

test('a payment that another phone has made is not finished here after its lease has ended, although no indexer can tell of it', async () => {
  const { journal, pay, finishTransaction } = await services();
  const request = newPayment();
  await pay(request);
  await journal.clear(); // this phone doesn't know it
  zun().advance(300);
  await injectFault({ path: '*/indexer/*', kind: 'status', status: 503 });
  const { transactionId, status } = await pay(request);
  expect(status).toBe('unknown');
  zun().advance(150);
  expect(await finishTransaction(transactionId)).toMatchObject({ status: 'unknown' });
  // Once it is found, it isn't called a second one
  await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
  expect(await finishTransaction(transactionId)).toMatchObject(madeEarlier);
  expect(paid(request.amount)).toBe(1);
});

test('an equal payment from another phone whose lease had ended before is not taken for this one', async () => {
  const { journal, pay } = await services();
  const request = newPayment();
  await pay(request);
  await journal.clear(); // this phone doesn't know it
  zun().advance(401);
  await injectFault({
    path: '*/algod/v2/transactions',
    method: 'POST',
    kind: 'status',
    status: 503,
  });
  expect(await pay(request)).toMatchObject({ status: 'unknown' });
});

test('an equal payment from another phone stays in the journal if the app is closed while it is noted', async () => {
  const { journal, pay } = await services();
  const { storage } = await import('@/platform/adapters');
  const request = newPayment();
  await pay(request);
  await journal.clear(); // this phone doesn't know it
  const write = jest.spyOn(storage, 'setItem');
  expect(await pay(request)).toMatchObject(madeEarlier);
  const journals = write.mock.calls.filter(([key]) => key === 'zun_send_journal');
  write.mockRestore();
  expect(journals.length).toBeGreaterThan(1);
  for (const [, text] of journals) expect(JSON.parse(text)).not.toHaveLength(0);
});

test('if the phone repeats a request by itself and the node is too busy for the second one, the payment is not reported as refused', async () => {
  const { pay } = await services();
  const request = newPayment();
  const { sendRawTransaction } = running.NetworkService.prototype;
  jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async function (this: never, signed) {
      await sendRawTransaction.call(this, signed).catch(() => undefined);
      throw new SubmissionError('fee {1000} below threshold 2000', 'refused', '');
    });
  expect(isSent(await pay(request))).toBe(true);
  expect(paid(request.amount)).toBe(1);
});

test('a refused payment that a node submits later fails, even after the lease of the equal one has expired', async () => {
  const { pay } = await services();
  const request = newPayment();
  const network = running.NetworkService.getInstance('zun-mainnet');
  let kept: Uint8Array | Uint8Array[] = [];
  const node = jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async (signed) => {
      kept = signed;
      throw new SubmissionError('overspend', 'refused', '');
    });
  expect(await pay(request)).toMatchObject({ status: 'refused' });
  node.mockRestore();
  expect(isSent(await pay(request))).toBe(true);
  const { txn } = zun()
    .history.of(alice)
    .find(({ txn }) => txn.payment?.amount === request.amount)!;
  zun().advance(Number(txn.lastValid) - zun().lastRound);
  await network.sendRawTransaction(kept).catch(() => undefined);
  expect(paid(request.amount)).toBe(1);
});

test('a lease in its last transaction protects a whole group', async () => {
  const { journal, pay } = await services();
  const newRecipient = person('who never held UNIT').address;
  const request = {
    ...newPayment(),
    to: newRecipient,
    assetType: 'arc200',
    contractId: UNIT,
  } as const;
  expect(isSent(await pay(request))).toBe(true);
  await journal.clear();
  expect(await pay(request)).toMatchObject(madeEarlier);
});

test('a token payment that took the place of a refused one counts once, and not as one from another phone, too', async () => {
  const { pay } = await services();
  const to = person('who has never held UNIT').address;
  const request = { ...newPayment(), to, assetType: 'arc200', contractId: UNIT } as const;
  const node = jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockRejectedValue(new SubmissionError('overspend', 'refused', ''));
  expect(await pay(request)).toMatchObject({ status: 'refused' });
  node.mockRestore();
  breakConnection();
  const { transactionId } = await pay(request);
  zun().advance();
  expect(await pay(request)).toMatchObject({ ...madeEarlier, transactionId, count: 1 });
});

test('a payment that the phone submits twice because of a broken connection is reported as sent now', async () => {
  const { pay } = await services();
  const { sendRawTransaction } = running.NetworkService.prototype;
  jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async function (this: never, signed) {
      await sendRawTransaction.call(this, signed); // this response is lost
      return sendRawTransaction.call(this, signed);
    });
  expect(isSent(await pay(newPayment()))).toBe(true);
});

test('a payment is not reported as sent if an application used its lease for something else', async () => {
  const { pay } = await services();
  const { chooseLease } = await import('./lease');
  const { transferOf } = await import('@/services/transactions/requests');
  const request = newPayment();
  const { key } = transferOf(request);
  const paymentParams = { receiver: alice, amount: 0 };
  const login = { type: TransactionType.pay, sender: alice, ...chooseLease([], { key }) };
  zun().apply([transaction(zun(), { ...login, paymentParams })]);
  expect(await pay(request)).toMatchObject({ status: 'unknown' });
});

test('a swap is not reported as sent if a transfer to oneself of another amount used its lease', async () => {
  const { chooseLease } = await import('./lease');
  const { groupKey, submitSignedGroup } = await import('@/services/transactions/send/signedGroups');
  const owner = { purpose: 'swap', address: alice, networkId: 'zun-mainnet' } as const;
  const content = '1 ZUN for UNIT';
  const { lease } = chooseLease([], { key: groupKey(owner), content });
  const transferToSelf = (amount: number) =>
    transaction(zun(), {
      type: TransactionType.pay,
      sender: alice,
      lease,
      paymentParams: { receiver: alice, amount },
    });
  zun().apply([transferToSelf(0)]);
  const signed = [bytesToBase64(transferToSelf(5).signTxn(person('alice').secretKey))];
  expect(await submitSignedGroup({ ...owner, content, signed })).toMatchObject({
    status: 'unknown',
  });
});

test('a swap is not taken for an earlier one because its provider has used up a lease of its own', async () => {
  const { chooseLease, withLease } = await import('./lease');
  const { groupKey, submitSignedGroup } = await import('@/services/transactions/send/signedGroups');
  const owner = { purpose: 'swap', address: alice, networkId: 'zun-mainnet' } as const;
  const content = '2 ZUN for UNIT';
  const payToSelf = (name: string, fields = {}) => {
    const sender = person(name).address;
    return transaction(zun(), { sender, ...payment(sender, 7n), ...fields });
  };
  const provided = payToSelf('bob', { lease: new Uint8Array(32).fill(7) });
  zun().apply([provided]);
  const own = chooseLease([], { key: groupKey(owner), content });
  const transactions = withLease({ transactions: [provided, payToSelf('alice')] } as never, own);
  const signed = transactions.map((txn, i) =>
    bytesToBase64(txn.signTxn(person(i ? 'alice' : 'bob').secretKey)),
  );
  const outcome = await submitSignedGroup({ ...owner, content, signed });
  expect(outcome).toMatchObject({ status: 'unknown' }); // it has failed, but the wallet can't be sure of it yet
});

test('repeating a rekeying that was reversed in the meantime sends a new one', async () => {
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const rekey = () =>
    TransactionService.sendRekeyTransaction(
      { fromAddress: alice, rekeyToAddress: account('savings').address },
      account('alice'),
      PIN,
    );
  expect(isSent(await rekey())).toBe(true);
  const back = { fromAddress: alice };
  await TransactionService.sendRekeyReverseTransaction(back, account('alice'), PIN);
  expect(isSent(await rekey())).toBe(true);
  expect(zun().ledger.authAddress(alice)).toBe(account('savings').address);
});
