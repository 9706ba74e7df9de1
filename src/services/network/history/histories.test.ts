import { TransactionType } from 'algosdk';

import { createAsset, fund, giveAsset, pay, rekey, transaction } from '~/devnet/actions';
import { PAY_OFTEN } from '~/devnet/chain/contracts/scam';
import { call, createGuestbook, createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

const { running, injectFault } = networkOnDevnet();
const network = () => running.NetworkService.getInstance('zun-mainnet');
const me = person('an account with a history').address;
const friend = person('alice').address;
const HUGE = 2n ** 64n - 1n;

let asset: number;
let other: number;
let token: number;
const ids: string[] = [];

/** Creates two payments, two asset transfers, a key registration and a token transfer, one minute apart. */
beforeAll(() => {
  const chain = running.devnet.world.chains.zun;
  let time = chain.lastRoundTime + 60;
  chain.clock = () => (time += 60);
  const thing = { name: 'Thing', unitName: 'THG', decimals: 0, total: HUGE };
  asset = createAsset(chain, thing);
  other = createAsset(chain, thing);
  ids.push(fund(chain, me, 9_000_000n, { note: 'hello' }).id);
  ids.push(giveAsset(chain, asset, me, HUGE).id);
  ids.push(giveAsset(chain, other, me, 1n).id);
  const register = { type: TransactionType.keyreg, sender: me, keyregParams: {} };
  ids.push(chain.apply([transaction(chain, register)])[0]!.id);
  token = createToken(chain, { name: 'Dust', symbol: 'DUST', decimals: 18 });
  mintToken(chain, token, me, 2n ** 200n);
  mintToken(chain, token, friend, 1n);
  const arguments_ = [friend, 2n ** 100n];
  ids.push(call(chain, me, token, 'arc200_transfer(address,uint256)bool', arguments_).id);
  ids.push(pay(chain, me, friend, 7n).id);
});

const summary = (rows: { type: string; to: string; amount: bigint }[]) =>
  rows.map(({ type, to, amount }) => [type, to, amount]);

test('the recent history has transactions of every type, newest first', async () => {
  const rows = await network().getTransactionHistory(me);
  expect(rows.map(({ id }) => id)).toEqual([...ids].reverse());
  expect(summary(rows)).toEqual([
    ['payment', friend, 7n],
    ['application-call', `App ${token}`, 0n],
    ['payment', me, 0n],
    ['asset-transfer', me, 1n],
    ['asset-transfer', me, HUGE],
    ['payment', me, 9_000_000n],
  ]);
  expect(rows.at(-1)).toMatchObject({ note: 'hello', fee: 1000n });
  expect(rows.at(-2)).toMatchObject({ assetId: asset });
});

test('the combined history includes token transfers and has pages', async () => {
  const first = await network().getAllTransactionHistory(me, 3);
  expect(summary(first.transactions)).toEqual([
    ['payment', friend, 7n],
    ['application-call', `App ${token}`, 0n],
    ['arc200-transfer', friend, 2n ** 100n],
    ['arc200-transfer', me, 2n ** 200n],
  ]);
  const second = await network().getAllTransactionHistory(me, 3, first.nextToken);
  const own = second.transactions.filter(({ isArc200 }) => !isArc200);
  expect(own.map(({ id }) => id)).toEqual([ids[2], ids[1], ids[0]]);

  await injectFault({ path: '/lodan/*', kind: 'status', status: 500 });
  await expect(network().getAllTransactionHistory(me)).rejects.toThrow(
    /^Failed to fetch transactions: Failed to fetch ARC-200 transfers/,
  );
});

test('leaves out only the invalid rows', async () => {
  const pay = { sender: me, 'tx-type': 'pay' };
  const invalidRows = [
    null,
    { 'tx-type': 'pay' },
    { ...pay, 'payment-transaction': { amount: 1.5 } },
    { ...pay, 'payment-transaction': 'all' },
    { ...pay, 'round-time': 1e20 },
    { ...pay, 'inner-txns': [{}] },
  ];
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const text = await (await fetch(...request)).text();
    const rows = invalidRows.map((row) => `${JSON.stringify(row)},`).join('');
    return new Response(text.replace(/"transactions":\[(?!\])/, `$&${rows}`));
  });
  const recent = await network().getTransactionHistory(me);
  expect(recent.map(({ id }) => id)).toEqual([...ids].reverse());
  expect((await network().getAssetTransactionHistory(me, asset)).transactions).toHaveLength(1);
  expect(console.warn).toHaveBeenCalledWith('6 transactions left out, as they cannot be read');
});

test("an asset's history has only the transfers of this asset", async () => {
  const history = async (...[id, isArc200, limit, next]: [number, boolean?, number?, string?]) =>
    network().getAssetTransactionHistory(me, id, isArc200, limit, next);
  expect(summary((await history(0)).transactions)).toEqual([
    ['payment', friend, 7n],
    ['payment', me, 9_000_000n],
  ]);
  await expect(history(asset)).resolves.toMatchObject({
    transactions: [{ id: ids[1], assetId: asset }],
    hasMore: false,
  });
  const first = await history(token, true, 1);
  expect(first).toMatchObject({ transactions: [{ id: ids[4] }], nextToken: '1', hasMore: true });
  const second = await history(token, true, 1, first.nextToken);
  expect(summary(second.transactions)).toEqual([['arc200-transfer', me, 2n ** 200n]]);

  const algorand = running.NetworkService.getInstance('algorand-mainnet');
  await expect(algorand.getAssetTransactionHistory(me, token, true)).resolves.toEqual({
    transactions: [],
    hasMore: false,
    spans: [{ since: 0, until: 0 }],
  });
});

test("a contract's payment to its caller is in the coin's history", async () => {
  const { zun } = running.devnet.world.chains;
  const guest = person('a guest').address;
  fund(zun, guest, 1_000_000n);
  const { id } = call(zun, guest, createGuestbook(zun), 'gift(uint64)void', [5000n]);
  const { transactions } = await network().getAssetTransactionHistory(guest, 0, false);
  expect(transactions[0]).toMatchObject({ id, type: 'payment', to: guest, amount: 5000n });
  expect(transactions).toHaveLength(2);
});

test('a closing transaction counts with the full amount, and a clawback as sent by the holder', async () => {
  const chain = running.devnet.world.chains.zun;
  const [{ address }, { address: heir }] = [person('an account that is closed'), person('an heir')];
  const clawback = friend;
  const thing = { name: 'Loan', unitName: 'LOAN', decimals: 0, total: 100n, clawback };
  const loan = createAsset(chain, thing);
  const transfer = (sender: string, assetTransferParams: object) =>
    chain.apply([
      transaction(chain, {
        type: TransactionType.axfer,
        sender,
        assetTransferParams: { assetIndex: loan, receiver: heir, ...assetTransferParams },
      } as Parameters<typeof transaction>[1]),
    ]);
  fund(chain, heir, 1_000_000n);
  giveAsset(chain, loan, heir, 0n);
  fund(chain, address, 1_000_000n);
  giveAsset(chain, loan, address, 9n);
  transfer(clawback, { amount: 2n, assetSender: address });
  transfer(address, { amount: 3n, closeRemainderTo: heir });
  const paymentParams = { receiver: address, amount: 0n, closeRemainderTo: heir };
  chain.apply([transaction(chain, { type: TransactionType.pay, sender: address, paymentParams })]);

  const { transactions } = await network().getAllTransactionHistory(address, 3);
  expect(transactions.map(({ from, to, amount }) => [from, to, amount])).toEqual([
    [address, heir, 1_098_000n],
    [address, heir, 7n],
    [address, heir, 2n],
  ]);
});

test('nobody can put an address into the history of others by “sending” nothing of theirs', async () => {
  const chain = running.devnet.world.chains.zun;
  const [{ address }, { address: thief }] = [person('an owner'), person('a thief')];
  const lookalike = person('a look-alike').address;
  for (const one of [address, thief]) fund(chain, one, 1_000_000n);
  const take = 'arc200_transferFrom(address,address,uint256)bool';
  call(chain, thief, token, take, [address, lookalike, 0n]);
  const fake = { name: 'USDC', unitName: 'USDC', decimals: 6, total: HUGE, clawback: thief };
  const assetIndex = createAsset(chain, fake);
  const assetTransferParams = { assetIndex, receiver: lookalike, amount: 0, assetSender: address };
  chain.apply([
    transaction(chain, { type: TransactionType.axfer, sender: thief, assetTransferParams }),
  ]);
  const { transactions } = await network().getAllTransactionHistory(address);
  for (const rows of [transactions, await network().getTransactionHistory(address)]) {
    expect(summary(rows)).toEqual([['payment', address, 1_000_000n]]);
  }
});

test('all token transfers are read page by page, and each page says which time span is complete', async () => {
  const chain = running.devnet.world.chains.zun;
  const { address } = person('a collector');
  fund(chain, address, 1_000_000n);
  for (let amount = 1n; amount <= 5n; amount++) mintToken(chain, token, address, amount);

  const first = await network().getAllTransactionHistory(address, 2);
  const complete = first.transactions.filter(({ timestamp }) =>
    first.spans.every(({ since }) => timestamp >= since),
  );
  expect(complete.map(({ amount }) => amount)).toEqual([5n, 4n]);
  const second = await network().getAllTransactionHistory(address, 2, first.nextToken);
  const third = await network().getAllTransactionHistory(address, 2, second.nextToken);
  const later = [...second.transactions, ...third.transactions];
  expect(later.map(({ amount }) => amount)).toEqual([3n, 2n, 1n]);
  expect(third.nextToken).toBeUndefined();
});

test('the history continues after a page of rows without a record', async () => {
  const chain = running.devnet.world.chains.zun;
  const { address: sender } = person('a node runner');
  fund(chain, sender, 1_000_000n);
  for (let i = 0; i < 4; i++) {
    chain.apply([transaction(chain, { type: TransactionType.keyreg, sender, keyregParams: {} })]);
  }
  const page = await network().getAllTransactionHistory(sender, 2);
  expect(summary(page.transactions)).toEqual([['payment', sender, 1_000_000n]]);
});

test('strangers cannot fill a history with so much that it fails to load', async () => {
  const chain = running.devnet.world.chains.zun;
  const { address } = person('a victim');
  fund(chain, address, 1_000_000n);
  const contract = chain.deploy({ contract: 'scam', creator: friend });
  const spam = [address, 0, 256, 'x'.repeat(1000)];
  for (let i = 0; i < 25; i++) call(chain, friend, contract, PAY_OFTEN, spam);
  call(chain, friend, contract, PAY_OFTEN, [address, 0, 256, 'x'.repeat(20_000)]); // 7 MB

  const fetch = jest.spyOn(globalThis, 'fetch');
  const page = await network().getAllTransactionHistory(address);
  const urls = fetch.mock.calls.map(([url]) => String(url));
  const limits = urls.flatMap((url) => /indexer.*limit=(\d+)/.exec(url)?.[1] ?? []);
  expect(limits).toEqual(['50', '7', '1']);
  const found = [...page.transactions];
  for (let { nextToken } = page; nextToken;) {
    const older = await network().getAllTransactionHistory(address, 50, nextToken);
    found.push(...older.transactions);
    nextToken = older.nextToken;
  }
  expect(found).toHaveLength(27);
  await expect(network().getTransactionHistory(address)).resolves.not.toHaveLength(0);
});

test('a rekeying has the new auth address', async () => {
  const chain = running.devnet.world.chains.zun;
  const sender = person('rekeyed elsewhere').address;
  fund(chain, sender, 900_000n);
  rekey(chain, sender, friend);
  const { transactions } = await network().getAllTransactionHistory(sender);
  expect(transactions[0]).toMatchObject({ from: sender, amount: 0n, rekeyTo: friend });
});

test('when a payment closes the account to a third one, each account sees its own transfers', async () => {
  const chain = running.devnet.world.chains.zun;
  const [sender, receiver, closeTo] = ['sender', 'receiver', 'close-to'].map(
    (name) => person(name).address,
  );
  fund(chain, sender!, 900_001_000n);
  const paymentParams = { receiver: receiver!, amount: 1_000_000n, closeRemainderTo: closeTo };
  const closing = transaction(chain, { type: TransactionType.pay, sender: sender!, paymentParams });
  const { id } = chain.apply([closing])[0]!;
  const seenBy = async (address?: string) => {
    const { transactions } = await network().getAllTransactionHistory(address!);
    return summary(transactions.filter((row) => row.id === id));
  };
  const remainder = ['payment', closeTo, 899_000_000n];
  const stated = ['payment', receiver, 1_000_000n];
  expect(await seenBy(closeTo)).toEqual([remainder]);
  expect(await seenBy(receiver)).toEqual([stated]);
  expect(await seenBy(sender)).toEqual([remainder, stated]);
});

test.each(['thing', 'THG'])(
  'a search for "%s" has a token for the next page, except on the last',
  async (query) => {
    const first = await network().searchAssets(query, 1);
    const second = await network().searchAssets(query, 1, first.nextToken);
    expect(second.assets).toMatchObject([{ index: other }]);
    expect((await network().searchAssets(query, 3)).nextToken).toBeUndefined();
  },
);

test('getFirstTransaction returns the oldest transaction', async () => {
  await expect(network().getFirstTransaction(me)).resolves.toMatchObject({ id: ids[0] });
  await expect(network().getFirstTransaction('nobody')).resolves.toBeUndefined();
});

test.each([
  ['the id', () => String(asset), () => [asset]],
  ['letters after the id', () => `${asset}abc`, () => [asset]],
  ['an id that no asset has', () => '12', () => []],
  ['a name', () => 'thing', () => [asset, other]],
  ['a unit name', () => 'THG', () => [asset, other]],
])('assets are found by %s', async (_, query, found) => {
  const { assets } = await network().searchAssets(query());
  expect(assets.map(({ index }) => index)).toEqual(found());
  for (const { params } of assets) {
    expect(params).toMatchObject({ 'unit-name': 'THG', total: HUGE, decimals: 0 });
  }
});
