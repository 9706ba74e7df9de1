/*
 * Pays through the wallet's services on a simulated chain and checks when an equal request may pay
 * a second time. Two things can hold it back: the wallet's journal, and the lease that the chain
 * accepts only once while it is valid. The tests switch off one of them by clearing the journal,
 * shifting the clock or advancing the chain, to see what the other does. A typical test pays,
 * acknowledges the outcome like a screen, pays the same request again and then counts the
 * transfers on the chain.
 */
import { bytesToBase64, TransactionType } from 'algosdk';

import { transaction } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import type { SigningCallbacks, TransactionRequest } from '@/services/transactions/types';
import type { SendOutcome, SentOutcome } from './outcome';

// Whatever pauses through `wait` goes on at once, so that no test spends real time on it.
jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

const { running, account } = walletOnDevnet('alice', 'savings');
const [alice, bob] = [person('alice').address, person('bob').address];
const UNIT = 420069;
/**
 * A function, so that `running.devnet` is read while a test runs and not when this file is loaded.
 */
const zun = () => running.devnet.world.chains.zun;
// Also runs after a failed test, so that the congestion doesn't reach the next one. `void` keeps
// the hook from returning the assigned value.
afterEach(() => void (zun().isCongested = false));

/**
 * Raised before use, so the first payment is of 10001 and the next of 10002. `paid` recognises a
 * payment by this sum alone.
 */
let amount = 10_000n;
/** Each test pays another amount, as equal payments influence each other. */
const newPayment = (): TransactionRequest => ({ from: alice, to: bob, amount: ++amount });

/**
 * The services are imported while a test runs; at the top of the file there are only their types.
 * `outcomes` takes the remaining exports, so that the wrapper below can be called
 * `acknowledgeOutcome` too.
 */
async function services() {
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const { noteShownOutcome, journal, sendAnother, ...outcomes } = await import('./journal');
  const pay = (request: TransactionRequest, callbacks?: SigningCallbacks) =>
    TransactionService.sendTransaction(request, account('alice'), PIN, callbacks);
  /** Like a screen: when the outcome appears, after a moment, and when the user leaves. */
  const acknowledgeOutcome = async (outcome: SendOutcome) => {
    // The outcome is acknowledged twice, so each test that uses this also covers that the
    // repetition doesn't change the result.
    await noteShownOutcome(outcome);
    await outcomes.acknowledgeOutcome(outcome);
    await outcomes.acknowledgeOutcome(outcome);
  };
  return { acknowledgeOutcome, noteShownOutcome, journal, sendAnother, pay };
}

/**
 * Counts what is on the chain, whatever the wallet has reported. A transaction without a payment
 * yields undefined here and is never counted.
 */
const paid = (sum: bigint) =>
  zun()
    .history.of(alice)
    .filter(({ txn }) => txn.payment?.amount === sum).length;

test('a payment that takes long to be confirmed is not repeated until the user chooses "Send Again"', async () => {
  const { acknowledgeOutcome, sendAnother, pay } = await services();
  const { describeOutcome } = await import('./outcome');
  const request = newPayment();
  zun().isCongested = true;
  // The wallet stops waiting at once. It must take this error as "not confirmed yet" and not as a
  // failure.
  const wait = jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  const first = await pay(request);
  expect(first).toMatchObject({ status: 'sent', isConfirmed: false });
  await acknowledgeOutcome(first); // "Transaction Sent!", and the balance doesn't change
  // Twice, because reading that the payment is held back must not release it: the second attempt
  // has to get the same answer as the first.
  for (let i = 0; i < 2; i++) {
    const again = await pay(request);
    expect(again).toMatchObject({ status: 'sentEarlier', isConfirmed: false });
    expect(describeOutcome(again).message).toMatch(/can still go through.* makes a second/);
    await acknowledgeOutcome(again);
  }
  await sendAnother(first);
  expect(await pay(request)).toMatchObject({ status: 'sent' });
  // Has to come before the count, which expects both payments on the chain: the second one is paid
  // in addition to the first and doesn't replace it.
  zun().isCongested = false;
  wait.mockRestore();
  expect(paid(request.amount)).toBe(2);
});

describe('an equal payment', () => {
  type Services = Awaited<ReturnType<typeof services>>;
  const HOUR_MS = 3_600_000;
  // Removes the spies that the helpers below leave behind, such as the one on
  // `waitForConfirmation`.
  afterEach(() => jest.restoreAllMocks());

  // Pays as if the phone's clock had moved by so many hours, or back if they are negative. The
  // clock stands still during this one payment and is put right even if it fails. The chain
  // doesn't notice: its rounds only pass through `advance`.
  const payIn = (hours: number, { pay }: Services, request: TransactionRequest) => {
    const now = Date.now();
    jest.spyOn(Date, 'now').mockReturnValue(now + hours * HOUR_MS);
    return pay(request).finally(() => jest.mocked(Date.now).mockRestore());
  };

  /** The connection breaks before the payment is confirmed, which happens a moment later. */
  async function payWithoutConfirmation({ pay }: Services, request: TransactionRequest) {
    const wait = jest.spyOn(running.NetworkService.prototype, 'waitForConfirmation');
    // Only the next wait fails. The payment itself has reached the chain, and later payments are
    // waited for as usual.
    wait.mockRejectedValueOnce(new Error('Transaction not confirmed after 10 rounds'));
    const outcome = await pay(request);
    expect(outcome).toMatchObject({ status: 'sent', isConfirmed: false });
    return outcome;
  }

  // Each row has a name, the number of hours for which an equal payment is held back, and what
  // happens to the first payment. With 0 the next one must go through at once.
  test.each<[string, number, (app: Services, request: TransactionRequest) => Promise<unknown>]>([
    [
      'the app was closed as soon as it said "sent"',
      24,
      async (app, request) => app.noteShownOutcome(await app.pay(request)),
    ],
    [
      'the user has read "sent"',
      24,
      async (app, request) => app.acknowledgeOutcome(await payWithoutConfirmation(app, request)),
    ],
    [
      'it was confirmed while the user was reading "sent"',
      24,
      async (app, request) => {
        const outcome = await payWithoutConfirmation(app, request);
        await app.noteShownOutcome(outcome);
        // Comes between showing and leaving, so the user acknowledges "sent" when the journal
        // already knows more. Having read only that doesn't release an equal payment before the
        // day is over.
        await app.journal.advance(outcome.transactionId, 'confirmed');
        await app.acknowledgeOutcome(outcome);
      },
    ],
    [
      'the user has read that it was confirmed',
      0,
      async (app, request) => {
        const outcome = await app.pay(request);
        await app.acknowledgeOutcome(outcome);
        // The user has already read this result, so hearing of it again must not hold back the
        // next payment.
        await app.journal.advance(outcome.transactionId, 'confirmed'); // by a request that still waits for it
      },
    ],
    [
      'the user has pressed "Send Again"',
      0,
      async (app, request) => {
        const outcome = await payWithoutConfirmation(app, request);
        await app.sendAnother(outcome);
        // Acknowledging the old outcome after the choice must not undo the choice.
        await app.acknowledgeOutcome(outcome); // when leaving the screen
      },
    ],
  ])('if %s, is held back for %s hours', async (_, hours, payFirst) => {
    const app = await services();
    const request = newPayment();
    await payFirst(app, request);
    // With 24, the payment is tried after 23 hours and held back, then after 24 and sent. The
    // chain is advanced first, so that only the journal can be what holds it back. With 0 the
    // chain isn't advanced, so the second payment has to go through while the lease of the first
    // is still valid.
    if (hours > 0) {
      zun().advance(1001); // the chain no longer refuses a second one
      const earlier = await payIn(hours - 1, app, request);
      expect(earlier).toMatchObject({ status: 'sentEarlier', isConfirmed: true });
    }
    expect(await payIn(hours, app, request)).toMatchObject({ status: 'sent' });
    // One from `payFirst` and one from the line above. The attempt that was held back has paid
    // nothing.
    expect(paid(request.amount)).toBe(2);
  });

  test('is held back by the chain if the clock of the phone is wrong', async () => {
    const app = await services();
    const request = newPayment();
    await app.acknowledgeOutcome(await payWithoutConfirmation(app, request));
    // For the phone two days have passed, so the journal alone would let the payment through. The
    // chain has not been advanced, so the lease of the first one still stops it.
    expect(await payIn(48, app, request)).toMatchObject({ status: 'sentEarlier' });
    expect(paid(request.amount)).toBe(1);
  });

  test('is not held back for longer if the clock of the phone was ahead', async () => {
    const app = await services();
    const request = newPayment();
    await app.acknowledgeOutcome(await payWithoutConfirmation(app, request));
    zun().advance(1001);
    // By this clock the first payment lies 48 hours in the future. The journal looks at the
    // distance in either direction, and 48 hours are more than a day, so it no longer holds back
    // the second.
    expect(await payIn(-48, app, request)).toMatchObject({ status: 'sent' });
  });
});

test.each(['is pending', 'is confirmed'])(
  'an equal payment from another phone, which %s, is reported instead of paying again',
  async (state) => {
    const { acknowledgeOutcome, journal, sendAnother, pay } = await services();
    const request = newPayment();
    zun().isCongested = state === 'is pending';
    const wait = jest.spyOn(running.NetworkService.prototype, 'waitForConfirmation');
    if (state === 'is pending') wait.mockRejectedValue(new Error('Not confirmed'));
    const first = await pay(request);
    await journal.clear(); // this phone doesn't know it

    // The journal is empty, so the wallet only learns of the first payment because its lease is
    // taken. The outcome must then name that transaction and not the one just attempted.
    const second = await pay(request);
    expect(second).toMatchObject({
      status: 'sentEarlier',
      transactionId: 'transactionId' in first && first.transactionId,
      isConfirmed: state !== 'is pending',
    });
    // Once the payment is confirmed, reading so is enough to allow another. While it is pending,
    // only "Send Again" does.
    await (state === 'is pending' ? sendAnother : acknowledgeOutcome)(second);
    expect(await pay(request)).toMatchObject({ status: 'sent' });
    zun().isCongested = false;
    expect(paid(request.amount)).toBe(2);
  },
);

test('an equal payment from another phone stays in the journal if the app is closed while it is noted', async () => {
  const { journal, pay } = await services();
  const { storage } = await import('@/platform/adapters');
  const request = newPayment();
  await pay(request);
  await journal.clear(); // this phone doesn't know it
  // The spy still writes, and records each state in which the app could be closed.
  const write = jest.spyOn(storage, 'setItem');
  expect(await pay(request)).toMatchObject({ status: 'sentEarlier' });
  const journals = write.mock.calls.filter(([key]) => key === 'zun_send_journal');
  write.mockRestore();
  // With a single write there would be no state in between to check. Each write must hold exactly
  // one entry: neither none, nor the attempt next to the payment that was found.
  expect(journals.length).toBeGreaterThan(1);
  for (const [, text] of journals) expect(JSON.parse(text)).toHaveLength(1);
});

test('if a node reports a refusal but keeps the payment, a retry pays only once', async () => {
  const { pay } = await services();
  const request = newPayment();
  // Taken before the method is replaced, as the replacement calls it; afterwards it would call
  // itself.
  const { sendRawTransaction } = running.NetworkService.prototype;
  const node = jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async function (this: never, signed) {
      // The chain receives the payment, and any error of its own is dropped, so that the wallet
      // sees nothing but the refusal below.
      await sendRawTransaction.call(this, signed).catch(() => undefined);
      throw new SubmissionError('overspend', 'refused', '');
    });
  expect(await pay(request)).toMatchObject({ status: 'refused' });
  node.mockRestore();
  // The retry goes to a working node and has to discover that the refused payment did arrive.
  expect(await pay(request)).toMatchObject({ status: 'sentEarlier', isConfirmed: true });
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
      // Unlike a node that passes it on, this one keeps the signed bytes for later, so the chain
      // doesn't have them yet when the retry is sent.
      kept = signed;
      throw new SubmissionError('overspend', 'refused', '');
    });
  expect(await pay(request)).toMatchObject({ status: 'refused' });
  node.mockRestore();
  expect(await pay(request)).toMatchObject({ status: 'sent' });
  const { txn } = zun()
    .history.of(alice)
    .find(({ txn }) => txn.payment?.amount === request.amount)!;
  // Moves the chain exactly to the last valid round of the payment that went through: if that is
  // 1010 and the chain is at 15, by 995 rounds. After that its lease no longer protects, so the
  // kept payment must not be valid for longer than this one.
  zun().advance(Number(txn.lastValid) - zun().lastRound);
  // An error is expected here but not required; what matters is the count below.
  await network.sendRawTransaction(kept).catch(() => undefined);
  expect(paid(request.amount)).toBe(1);
});

test('a lease in its last transaction protects a whole group', async () => {
  const { journal, pay } = await services();
  const newRecipient = person('who never held UNIT').address;
  // The first transfer of this token to a new recipient takes a group of transactions instead of a
  // single one.
  const request = {
    ...newPayment(),
    to: newRecipient,
    assetType: 'arc200',
    contractId: UNIT,
  } as const;
  expect(await pay(request)).toMatchObject({ status: 'sent' });
  await journal.clear();
  // The journal is empty, so only the lease can stop this. One member with a used lease is enough,
  // as a group is confirmed as a whole or not at all.
  expect(await pay(request)).toMatchObject({ status: 'sentEarlier' });
});

test('a payment that the phone submits twice because of a broken connection is reported as sent now', async () => {
  const { pay } = await services();
  const { sendRawTransaction } = running.NetworkService.prototype;
  jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async function (this: never, signed) {
      // This call already delivers the payment, so the next one submits what the chain has seen.
      // The wallet must recognise its own transaction and not report an earlier one.
      await sendRawTransaction.call(this, signed); // this response is lost
      return sendRawTransaction.call(this, signed);
    });
  expect(await pay(newPayment())).toMatchObject({ status: 'sent', isConfirmed: true });
});

test('a payment is refused, and not reported as sent, if an application used its lease for something else', async () => {
  const { pay } = await services();
  const { leaseFor } = await import('./lease');
  const { transferOf } = await import('@/services/transactions/requests');
  const request = newPayment();
  // The same key as for the payment itself, so that the foreign transaction below occupies the
  // lease that the payment will need.
  const { key } = transferOf(request);
  const paymentParams = { receiver: alice, amount: 0 };
  const login = { type: TransactionType.pay, sender: alice, lease: await leaseFor({ key }) };
  // Goes straight to the chain, so the journal knows nothing of it.
  zun().apply([transaction(zun(), { ...login, paymentParams })]);
  // The lease is taken, but by a transfer of 0 to Alice herself. Saying "sent earlier" would claim
  // that Bob was paid.
  expect(await pay(request)).toMatchObject({ status: 'refused' });
});

test('a swap is not reported as sent if a transfer to oneself of another amount used its lease', async () => {
  const { leaseFor } = await import('./lease');
  const { groupKey, submitSignedGroup } = await import('./signedGroups');
  const owner = { purpose: 'swap', address: alice, networkId: 'zun-mainnet' } as const;
  const summary = '1 ZUN for UNIT';
  const lease = await leaseFor({ key: groupKey(owner), summary });
  // The two transfers differ in nothing but the amount, 0 and 5, so the wallet has to compare that
  // as well before it calls them equal.
  const transferToSelf = (amount: number) =>
    transaction(zun(), {
      ...{ type: TransactionType.pay, sender: alice, lease },
      paymentParams: { receiver: alice, amount },
    });
  zun().apply([transferToSelf(0)]);
  // Signed beforehand, so the wallet can only submit the group as it is and can't choose another
  // lease.
  const signed = [bytesToBase64(transferToSelf(5).signTxn(person('alice').secretKey))];
  expect(await submitSignedGroup({ ...owner, summary, signed })).toMatchObject({
    status: 'refused',
  });
});

test('an equal later payment is found even if an earlier one has expired', async () => {
  const { acknowledgeOutcome, pay } = await services();
  const request = newPayment();
  zun().isCongested = true;
  jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  await acknowledgeOutcome(await pay(request));
  // Lets 401 rounds pass. As the chain is congested, the first payment expires without being
  // confirmed, and the second is a new one.
  for (let round = 0; round <= 400; round++) zun().advance();
  const second = (await pay(request)) as SentOutcome;
  const { SecureKeyManager } = await import('@/services/secure/SecureKeyManager');
  // Watched only from here on, as the second payment had to be signed. The third must be
  // recognised before signing; a search that ended at the expired first one would sign again.
  const sign = jest.spyOn(SecureKeyManager, 'signTransactions');
  expect(await pay(request)).toMatchObject({ status: 'sentEarlier' });
  expect(sign).not.toHaveBeenCalled();
  await acknowledgeOutcome(second);
});

test('"Send Again" still applies if the first payment is confirmed afterwards', async () => {
  const { acknowledgeOutcome, journal, pay, sendAnother } = await services();
  const request = newPayment();
  zun().isCongested = true;
  const wait = jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  const first = (await pay(request)) as SentOutcome;
  await acknowledgeOutcome(first);
  await sendAnother(first);
  // Only the journal hears of this, while the chain stays congested. A confirmed payment can hold
  // back an equal one for a day, but not after the user has chosen to pay again.
  await journal.advance(first.transactionId, 'confirmed'); // by the request that still waits for it
  expect(await pay(request)).toMatchObject({ status: 'sent' });
  wait.mockRestore();
});

test('"Send Again" pays again while the first payment is still being waited for', async () => {
  const { pay, sendAnother } = await services();
  const request = newPayment();
  const stopWaiting = new AbortController();
  jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockImplementationOnce(async () => {
      stopWaiting.abort();
      return new Promise(() => {});
    });
  const first = await pay(request, { signal: stopWaiting.signal });
  expect(first).toMatchObject({ status: 'sent', isConfirmed: false });
  // The signal is already aborted, so this returns without waiting. The first payment still counts
  // as open and holds it back.
  const again = await pay(request, { signal: stopWaiting.signal });
  expect(again).toMatchObject({ status: 'sentEarlier', isConfirmed: false });
  await sendAnother(again);
  expect(await pay(request)).toMatchObject({ status: 'sent', isConfirmed: true });
  expect(paid(request.amount)).toBe(2);
});

test('repeating a rekeying that was reversed in the meantime sends a new one', async () => {
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const { acknowledgeOutcome } = await services();
  const rekey = () =>
    TransactionService.sendRekeyTransaction(
      { fromAddress: alice, rekeyToAddress: account('savings').address },
      account('alice'),
      PIN,
    );
  expect(await rekey()).toMatchObject({ status: 'sent' }); // and the app is closed before the outcome was seen
  const back = { fromAddress: alice };
  const undone = await TransactionService.sendRekeyReverseTransaction(back, account('alice'), PIN);
  // Only the reversal is acknowledged. The first rekeying stays in the journal as one whose
  // outcome the user never saw.
  await acknowledgeOutcome(undone);
  // Reporting the first rekeying as sent earlier would be wrong: it was confirmed but is no longer
  // in effect. The ledger shows below that the new one has really changed the key.
  expect(await rekey()).toMatchObject({ status: 'sent' });
  expect(zun().ledger.authAddress(alice)).toBe(account('savings').address);
});
