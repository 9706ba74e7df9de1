/*
 * Submits signed payments through the network service to a devnet and injects faults into single
 * requests, to check when a payment counts as sent, refused or unanswered. Balances read before
 * and after show that the money arrives once. The tests share one devnet and its accounts, so they
 * compare differences instead of fixed balances. The last two skip the devnet and hand
 * `waitForConfirmation` a stub in place of the SDK client.
 */
import { makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { waitForConfirmation } from './confirmation';
import type { Connection } from './connection';

/**
 * One fault hits one submission, so a test can submit the same bytes again and reach the node.
 */
const POST = { method: 'POST', path: '/zun/algod/v2/transactions', times: 1 } as const;
const alice = person('alice');
const bob = person('bob').address;

const { running, injectFault } = networkOnDevnet();
const network = () => running.NetworkService.getInstance();

// Makes a round every 50 ms, as the devnet's own rounds take seconds
let clock: ReturnType<typeof setInterval>;
beforeAll(() => {
  clock = setInterval(() => running.devnet.world.chains.zun.advance(), 50);
});
afterAll(() => clearInterval(clock));

/** Use a different amount for each payment: equal ones would be the same transaction. */
async function sign(amount: number) {
  const transaction = makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: bob,
    amount,
    suggestedParams: await network().getSuggestedParams(),
  });
  // The id follows from the transaction's content, so submitting the same signed bytes again
  // concerns the same payment and can't pay twice.
  return { id: transaction.txID(), signed: transaction.signTxn(alice.secretKey) };
}

const received = async () => (await network().getAccountInfo(bob)).amount;

test('a payment is submitted and confirmed', async () => {
  const before = await received();
  const { id, signed } = await sign(1001);
  await expect(network().submitTransaction(signed)).resolves.toBe(id);
  // The balance can be compared at once because `submitTransaction` waits for the confirmation
  // before it resolves.
  expect(await received()).toBe(before + 1001n);
  const record = await network().waitForConfirmation(id, 0);
  expect(record.confirmedRound).toBeGreaterThan(0n);
});

// In both cases the node has the payment but the request fails without status 400. `send` then
// looks the id up and finds it.
test.each([
  ['responseLost', 1002],
  ['garbled', 1003],
] as const)(
  'a payment counts as sent when the response is %s, and arrives once',
  async (kind, amount) => {
    const before = await received();
    const { id, signed } = await sign(amount);
    await injectFault({ ...POST, kind });
    await expect(network().submitTransaction(signed)).resolves.toBe(id);
    expect(await received()).toBe(before + BigInt(amount));
  },
);

test('after an outage the next attempt finds that the first one was accepted', async () => {
  const { id, signed } = await sign(1004);
  await injectFault({ ...POST, kind: 'responseLost' });
  // Two drops are needed, as a lost lookup is sent again once. With a single drop the repeat would
  // find the payment, and the submission would succeed.
  await injectFault({ path: '/zun/algod/v2/transactions/pending/*', times: 2, kind: 'dropped' });
  await expect(network().submitTransaction(signed)).rejects.toMatchObject({
    name: 'SubmissionError',
    code: 'unanswered',
    transactionId: id,
  });
  // This succeeds whether the node answers "already in ledger" or the lookup, which works again,
  // finds the payment.
  await expect(network().submitTransaction(signed)).resolves.toBe(id);
});

test('a payment whose request was lost can be submitted again', async () => {
  const before = await received();
  const { id, signed } = await sign(1005);
  // Here the request itself is lost, so the lookup finds nothing. The code is `unanswered` and not
  // `refused`, as the node has not judged the payment.
  await injectFault({ ...POST, kind: 'dropped' });
  await expect(network().submitTransaction(signed)).rejects.toMatchObject({ code: 'unanswered' });
  await expect(network().submitTransaction(signed)).resolves.toBe(id);
  expect(await received()).toBe(before + 1005n);
});

test('a request that the browser repeated by itself counts as sent and pays once', async () => {
  const before = await received();
  const { id, signed } = await sign(1007);
  // Plays the part of the first request, so that the service's own submission reaches a node that
  // already has the payment.
  await fetch(`${running.devnet.url}${POST.path}`, {
    method: 'POST',
    body: Uint8Array.from(signed),
  });
  await expect(network().submitTransaction(signed)).resolves.toBe(id);
  expect(await received()).toBe(before + 1007n);
});

test("a refusal contains the node's message", async () => {
  // The amount exceeds what alice holds. The node's 400 makes it a refusal, and its message must
  // survive behind the prefix that each of the two ways to submit adds.
  const { signed } = await sign(900_000_000_000_000);
  await expect(network().submitTransaction(signed)).rejects.toMatchObject({
    message: expect.stringMatching(/^Transaction failed: .*overspend/),
    code: 'refused',
  });
  await expect(network().sendRawTransaction(signed)).rejects.toThrow(
    /^Failed to send transaction: /,
  );
});

test.each([
  [429, 'refusal'],
  [403, 'refusal'],
  [200, 'success'],
])('status %i of a gateway does not count as a %s', async (status) => {
  // Gives 2429, 2403 and 2200, so the three payments differ from each other and from those above.
  const { id, signed } = await sign(2000 + status);
  await injectFault({ ...POST, kind: 'status', status });
  await expect(network().submitTransaction(signed)).rejects.toMatchObject({ code: 'unanswered' });
  await expect(network().submitTransaction(signed)).resolves.toBe(id);
});

test('waiting for an unknown transaction fails', async () => {
  const { id } = await sign(1);
  await expect(network().waitForConfirmation(id, 1)).rejects.toThrow(
    `Failed to confirm transaction ${id}: `,
  );
});

test('a transaction that the node removes from its pool counts as refused', async () => {
  const respondWith = (value: object) => ({ do: async () => value });
  const algod = {
    status: () => respondWith({ lastRound: 7n }),
    // A pool error without a confirmed round is final, so the wait must end with a SubmissionError
    // instead of going on to the next round.
    pendingTransactionInformation: () => respondWith({ poolError: 'overspend' }),
  };
  await expect(
    waitForConfirmation({ algod } as unknown as Connection, 'ID', 4),
  ).rejects.toMatchObject({
    message: 'Transaction rejected: overspend',
    code: 'refused',
  });
});

test('waiting for a confirmation ends when the network makes no rounds', async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
  const algod = {
    status: () => ({ do: async () => ({ lastRound: 7n }) }),
    // This promise never settles, so only a timer can end the wait.
    statusAfterBlock: () => ({ do: () => new Promise(() => {}) }),
    pendingTransactionInformation: () => ({ do: async () => ({ poolError: '' }) }),
  };
  const confirmation = waitForConfirmation({ algod } as unknown as Connection, 'ID', 10);
  // The expectation is attached before the clock moves. Otherwise the rejection would come while
  // nothing handles it.
  const outcome = expect(confirmation).rejects.toThrow('not confirmed after 10 rounds');
  await jest.advanceTimersByTimeAsync(60_000);
  await outcome;
  jest.useRealTimers();
});
