/*
 * Tests a running devnet from outside, through HTTP and the algosdk clients. One devnet serves
 * nearly all tests, and control() changes its state between requests, so payments and rounds add
 * up from test to test. Faults are injected with `times: 1`, so that each is used up by the test
 * that adds it. The test that resets the world starts a devnet of its own.
 */
import { startDevnet } from './devnet.ts';
import type { Devnet } from './devnet.ts';
import type { Fault } from './http/faults.ts';
import { person } from './people.ts';
import { connect } from './testClient.ts';
import type { Client } from './testClient.ts';
import { makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

/**
 * The devnet's controls derive accounts with the same person(), so a name stands for the same
 * account on both sides.
 */
const alice = person('alice');
const bob = person('bob');

let devnet: Devnet;
let client: Client;

beforeAll(async () => {
  devnet = await startDevnet();
  client = connect(devnet.url);
});
afterAll(() => devnet.close());

/**
 * Posts to a control and throws the response's text if it is refused, so that a failing test shows
 * the reason. The result is cast to T without a check.
 */
async function control<T>(what: string, body: object): Promise<T> {
  const response = await fetch(`${devnet.url}/control/${what}`, {
    method: 'POST',
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error(await response.text());
  return response.json() as Promise<T>;
}

test('the root lists the URL of every service', async () => {
  const urls = await (await fetch(devnet.url)).json();
  // The explorers get the text ID in place of a real transaction id, and their pages must still
  // answer with 200.
  const requests = [
    ...[urls.zun, urls.algorand].flatMap(({ algod, indexer }) => [
      `${algod}/v2/status`,
      `${indexer}/health`,
    ]),
    `${urls.zun.explorer}/transaction/ID`,
    `${urls.algorand.explorer}/tx/ID`,
    `${urls.lodan}/account/assets?accountId=${alice.address}`,
    `${urls.nfts}/tokens?owner=${alice.address}`,
    `${urls.ilumo}/api/address/alice`,
    `${urls.prices.zun}/markets`,
    `${urls.prices.algorand}/assets/price`,
    `${urls.ipfs}/picture`,
    `${urls.control}/faults`,
    urls.ledger,
    urls.pages.discover,
    urls.pages.bridge,
    urls.pages.website,
  ];
  // The URL is compared along with the status, so that a failure names the service that caused it.
  for (const url of requests) expect([url, (await fetch(url)).status]).toEqual([url, 200]);
});

describe('the indexer', () => {
  const amounts = (transactions: { paymentTransaction?: { amount: bigint } }[]) =>
    transactions.map(({ paymentTransaction }) => Number(paymentTransaction?.amount));
  // An account that the other tests don't use, so that its list of payments can be compared
  // exactly.
  const { address } = person('reader');

  beforeAll(async () => {
    // Seven payments, one after the other: the four odd amounts have the note 'odd', the three
    // even ones 'even'.
    for (let amount = 100_001; amount <= 100_007; amount++)
      await control('fund', { address, amount, note: amount % 2 ? 'odd' : 'even' });
  });

  test('pages through an account newest first, even when new transactions arrive', async () => {
    const first = await client.indexer.lookupAccountTransactions(address).limit(3).do();
    expect(amounts(first.transactions)).toEqual([100_007, 100_006, 100_005]);
    // Arrives between two pages. If the token were a plain offset, the next page would begin with
    // 100,005 again.
    await control('fund', { address, amount: 100_008, note: 'even' });
    const next = client.indexer.lookupAccountTransactions(address).nextToken(first.nextToken!);
    const { transactions, nextToken } = await next.do();
    expect(amounts(transactions)).toEqual([100_004, 100_003, 100_002, 100_001]);
    // The second page ends with the oldest payment but still has a token. Only the empty page
    // after it has none, which tells a client to stop.
    const beyond = await next.nextToken(nextToken!).do();
    expect([beyond.transactions, beyond.nextToken]).toEqual([[], undefined]);
  });

  test('filters by note, round, time, type and role', async () => {
    const search = () => client.indexer.searchForTransactions().address(address);
    const all = await search().do();
    const third = all.transactions.find((txn) => txn.paymentTransaction!.amount === 100_003n)!;
    const found = async (query: ReturnType<typeof search>) =>
      amounts((await query.do()).transactions);

    // The odd amounts are 100,001, 100,003, 100,005 and 100,007.
    expect(await found(search().notePrefix(Buffer.from('odd')))).toHaveLength(4);
    // Both round limits include the round of 100,003 itself. From there on, six payments are left,
    // 100,003 to 100,008, and the last of them comes from the paging test, so that one has to run
    // first. Up to that round there are three.
    expect(await found(search().minRound(Number(third.confirmedRound)).limit(9))).toHaveLength(6);
    expect(await found(search().maxRound(Number(third.confirmedRound)))).toHaveLength(3);
    expect(await found(search().beforeTime(new Date(0).toISOString()))).toEqual([]);
    expect(await found(search().txType('axfer'))).toEqual([]);
    // The account has only received coins so far, so it is the sender of nothing.
    expect(await found(search().addressRole('sender'))).toEqual([]);
  });

  test('finds assets by name and by unit, and refuses unknown parameters', async () => {
    const ids = ({ assets }: { assets: { index: bigint }[] }) => assets.map(({ index }) => index);
    expect(ids(await client.indexer.searchForAssets().name('ferry').do())).toEqual([40300001n]);
    expect(ids(await client.indexer.searchForAssets().unit('mdust').do())).toEqual([40300002n]);
    // The client's unit() filter works above, while `unit-name` is not a known parameter. It has
    // to be refused, as ignoring it would return assets that don't match.
    const answer = await fetch(`${devnet.url}/zun/indexer/v2/assets?unit-name=x`);
    expect(answer.status).toBe(400);
  });
});

describe('fault injection', () => {
  const status = () => client.algod.status().do();

  test.each<[Fault, RegExp]>([
    [{ path: '/zun/algod/v2/status', kind: 'status', status: 503 }, /status 503/],
    [{ path: '/zun/*/status', kind: 'dropped' }, /fetch failed/],
    [{ path: '/zun/*/status', kind: 'truncated' }, /terminated/],
    [{ path: '*', method: 'GET', kind: 'garbled' }, /JSON|Unexpected|Bad/i],
  ])('%j', async (fault, reason) => {
    await control('faults', { ...fault, times: 1 });
    // Turns the rejection into a value. If the request succeeds by mistake, the message is
    // undefined, and the text "undefined" matches none of the patterns.
    const failure = await status().catch((error) => error);
    expect(`${failure.message}`).toMatch(reason);
    // The fault was meant for one request, so this one must succeed.
    await status();
  });

  test('a response can be falsified', async () => {
    const fields = { 'last-round': 7 };
    await control('faults', { path: '*/status', kind: 'altered', fields, times: 1 });
    expect((await status()).lastRound).toBe(7n);
    // The true round shows again once the fault is used up. This needs a chain that is already
    // past round 7.
    expect((await status()).lastRound).toBeGreaterThan(7n);
  });

  test('an endless response ends when the client disconnects', async () => {
    await control('faults', { path: '*/status', kind: 'endless', times: 1 });
    const answer = await fetch(`${devnet.url}/zun/algod/v2/status`);
    const reader = answer.body!.getReader();
    // Reads ten million bytes, far more than a real status has, before it gives up on the
    // response.
    for (let length = 0; length < 10_000_000;) length += (await reader.read()).value!.length;
    await reader.cancel();
    // The devnet must still answer others after the client has left.
    await status();
  });

  test('a request whose response is lost is still handled', async () => {
    const suggestedParams = await client.algod.getTransactionParams().do();
    const payment = makePaymentTxnWithSuggestedParamsFromObject({
      sender: alice.address,
      receiver: bob.address,
      amount: 77,
      suggestedParams,
    });
    // Added only after the suggested parameters are fetched, so that the fault meets the request
    // that sends the payment.
    await control('faults', { path: '/zun/algod/v2/transactions', kind: 'responseLost', times: 1 });
    await expect(client.send(alice, payment)).rejects.toThrow('fetch failed');
    // The client saw an error, yet the payment is confirmed. A wallet must therefore look up the
    // id before it takes such a payment for failed.
    const { transaction } = await client.indexer.lookupTransactionByID(payment.txID()).do();
    expect(transaction.paymentTransaction?.amount).toBe(77n);
    // The same payment has the same id, so sending it again is refused and can't pay twice.
    await expect(client.send(alice, payment)).rejects.toThrow(
      `transaction already in ledger: ${payment.txID()}`,
    );
  });
});

test('a new account gets some money, but not in an empty world', async () => {
  // A separate devnet, because the reset below would remove the accounts and payments of the other
  // tests.
  const other = await startDevnet();
  const { algod } = connect(other.url);
  const amount = async () =>
    (await algod.accountInformation(person('somebody').address).do()).amount;
  // No control has created this account; it has its coins as soon as it is looked up. After the
  // reset, the same lookup gives 0.
  expect(await amount()).toBe(100_000_000n);
  await fetch(`${other.url}/control/reset`, { method: 'POST', body: '{"seed": "empty"}' });
  expect(await amount()).toBe(0n);
  await other.close();
});

test('an account can have a thousand assets', async () => {
  const { address } = await control<{ address: string }>('people', { name: 'rich', assets: 1000 });
  const { assets } = await client.algod.accountInformation(address).do();
  expect(assets).toHaveLength(1000);
  // Checks an amount as well, since holdings that were opted in but left empty would also make up
  // the thousand.
  expect(assets![4]!.amount).toBe(500_000_000_000_000n);
});
