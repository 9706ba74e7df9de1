/*
 * Starts a devnet and sends it transactions through the SDK's clients, to check balances, refusal
 * messages, groups, rekeying, assets, leases and the pool. All tests share the one devnet, so its
 * accounts and rounds carry over from test to test, and balances are compared with a value read
 * shortly before. Some tests also reach into the devnet's world to read the ledger, hand out
 * assets, congest the chain or advance its rounds.
 */
import {
  assignGroupID,
  decodeSignedTransaction,
  encodeMsgpack,
  makeAssetCreateTxnWithSuggestedParamsFromObject,
  makeAssetFreezeTxnWithSuggestedParamsFromObject,
  makeApplicationOptInTxnFromObject,
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  makeKeyRegistrationTxnWithSuggestedParamsFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  SignedTransaction,
} from 'algosdk';
import type { SuggestedParams, Transaction } from 'algosdk';
import { createAsset, giveAsset } from '../actions.ts';
import { startDevnet } from '../devnet.ts';
import type { Devnet } from '../devnet.ts';
import { person } from '../people.ts';
import type { Person } from '../people.ts';
import { GUESTBOOK } from '../seed/seed.ts';
import { connect } from '../testClient.ts';
import type { Client } from '../testClient.ts';

const alice = person('alice');
const bob = person('bob');
const carol = person('carol');

let devnet: Devnet;
let client: Client;
let suggestedParams: SuggestedParams;

beforeAll(async () => {
  devnet = await startDevnet();
  client = connect(devnet.url);
});
afterAll(() => devnet.close());
// Fetched again for each test, because sent transactions and advance() move the chain on, and
// parameters from an earlier test could be out of their valid rounds.
beforeEach(async () => {
  suggestedParams = await client.algod.getTransactionParams().do();
});

/**
 * The given fields replace the default sender and receiver, while note and params are converted
 * after the spread. The parameters are read at the time of the call, so this works only once
 * beforeEach has run.
 */
const payment = (fields: {
  amount: number | bigint;
  sender?: string;
  receiver?: string;
  note?: string;
  rekeyTo?: string;
  closeRemainderTo?: string;
  params?: Partial<SuggestedParams>;
}) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: bob.address,
    ...fields,
    note: fields.note ? Buffer.from(fields.note) : undefined,
    suggestedParams: { ...suggestedParams, ...fields.params },
  });

/**
 * The extra fields come last, so they can replace the asset, as the tests with their own asset do,
 * or add a closeRemainderTo.
 */
const transfer = (from: Person, receiver: string, amount: number, fields: object = {}) =>
  makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: from.address,
    receiver,
    assetIndex: 302190,
    amount,
    suggestedParams,
    ...fields,
  });

const balance = async (address: string) =>
  (await client.algod.accountInformation(address).do()).amount;

test('a payment changes the balances and is indexed one round later', async () => {
  const [before, round] = [await balance(bob.address), suggestedParams.firstValid];
  // The note has 5 * 200 = 1000 bytes, close to the 1024 that Algorand allows, so it also shows
  // that long notes come back whole.
  const transaction = payment({ amount: 1_500_000, note: 'paint'.repeat(200) });
  const { confirmedRound } = await client.send(alice, transaction);

  expect(confirmedRound).toBeGreaterThan(BigInt(round));
  expect(await balance(bob.address)).toBe(before + 1_500_000n);
  // With a limit of 1, the new payment must be the very first result.
  const { transactions } = await client.indexer
    .lookupAccountTransactions(bob.address)
    .limit(1)
    .do();
  expect(transactions[0]).toMatchObject({
    id: transaction.txID(),
    sender: alice.address,
    confirmedRound,
    paymentTransaction: { amount: 1_500_000n, receiver: bob.address },
    note: new Uint8Array(Buffer.from('paint'.repeat(200))),
  });
});

describe('refuses with the same message as a real node', () => {
  type Signed = Uint8Array | Uint8Array[];
  const byAlice = (transaction: Transaction) => transaction.signTxn(alice.secretKey);

  // Each case has a function instead of a finished transaction, because the table is built before
  // the devnet runs and suggestedParams is set. The functions may also send transactions first to
  // prepare the state they need.
  const cases: [string, RegExp, () => Signed | Promise<Signed>][] = [
    [
      'a changed transaction',
      /At least one signature didn't pass verification/,
      () => {
        // The signature covers the whole transaction, so one made for an amount of 1 can't be used
        // with the otherwise equal payment of 9.
        const { sig } = decodeSignedTransaction(byAlice(payment({ amount: 1 })));
        return encodeMsgpack(new SignedTransaction({ txn: payment({ amount: 9 }), sig }));
      },
    ],
    [
      "another account's signature",
      new RegExp(`should have been authorized by ${alice.address} but was .* by ${bob.address}`),
      () => payment({ amount: 1 }).signTxn(bob.secretKey),
    ],
    [
      'an overspend',
      /overspend \(account \w+, data \{.* MicroAlgos:\d+(\.\d{6})?A .*\}, tried to spend 1000000001\.250000A\)/,
      () => byAlice(payment({ amount: 1_000_000_001_250_000n })),
    ],
    [
      'a balance below the minimum',
      /balance 99000 below min 100000 \(0 assets\)/,
      () => byAlice(payment({ amount: 99_000, receiver: person('newcomer').address })),
    ],
    [
      'a rekeyed account without a balance',
      /balance 0 below min 100000/,
      async () => {
        const leaver = person('leaver');
        await client.send(alice, payment({ amount: 500_000, receiver: leaver.address }));
        // Of the 500,000 received, 499,000 are sent and 1000 go to the fee, which leaves exactly
        // 0. The account is rekeyed in the same transaction, and must then keep the minimum
        // balance.
        const all = payment({ sender: leaver.address, amount: 499_000, rekeyTo: bob.address });
        return all.signTxn(leaver.secretKey);
      },
    ],
    [
      'an account closed to itself',
      /cannot close account to its sender/,
      () => byAlice(payment({ amount: 0, closeRemainderTo: alice.address })),
    ],
    [
      'a call with too many references',
      /tx references exceed MaxAppTotalTxnReferences = 8/,
      () =>
        byAlice(
          makeApplicationOptInTxnFromObject({
            sender: alice.address,
            appIndex: GUESTBOOK,
            accounts: [bob.address],
            boxes: Array.from({ length: 8 }, (_, i) => ({ appIndex: 0, name: Uint8Array.of(i) })),
            suggestedParams,
          }),
        ),
    ],
    [
      'a missing opt-in',
      /receiver error: must optin, asset 302190 missing from/,
      () => byAlice(transfer(alice, person('dave').address, 1)),
    ],
    [
      'a group with a missing transaction',
      /incomplete group/,
      () => {
        // The group id is computed from all three transactions, so the two that are sent carry an
        // id that doesn't fit them.
        const group = assignGroupID([1, 2, 3].map((amount) => payment({ amount })));
        return group.slice(0, 2).map(byAlice);
      },
    ],
    [
      'several transactions without a group id',
      /had zero Group but was submitted in a group of 2/,
      () => [1, 2].map((amount) => byAlice(payment({ amount }))),
    ],
    [
      'an expired transaction',
      /txn dead: round \d+ outside of 1--900/,
      () => byAlice(payment({ amount: 1, params: { firstValid: 1, lastValid: 900 } })),
    ],
    [
      "another network's transaction",
      /tx.GenesisHash <wGHE\S+> does not match expected <io4e/,
      async () => {
        // The same server answers for another network here. Only its genesis hash is put into the
        // payment, without a genesisID, so that the refusal is about the hash.
        const { algod } = connect(devnet.url, 'algorand');
        const { genesisHash } = await algod.getTransactionParams().do();
        return byAlice(payment({ amount: 1, params: { genesisHash, genesisID: undefined } }));
      },
    ],
    [
      'a fee too small',
      /txgroup with 999uA fees is less than 1mA \(usage=1\.0 \* base=1mA\)/,
      () => byAlice(payment({ amount: 1, params: { fee: 999, flatFee: true } })),
    ],
    [
      'one transaction twice in a group',
      /transaction already in ledger/,
      () => assignGroupID([payment({ amount: 1 }), payment({ amount: 1 })]).map(byAlice),
    ],
    [
      'the same transaction again',
      /transaction already in ledger: [A-Z2-7]{52}$/,
      async () => {
        // Built once and used twice, so that both have the same transaction id.
        const again = payment({ amount: 1 });
        await client.send(alice, again);
        return byAlice(again);
      },
    ],
  ];

  test.each(cases)('%s', async (_name, reason, make) => {
    // Awaited outside of the expectation, so an error while preparing a case fails the test
    // instead of passing for the refusal.
    const signed = await make();
    await expect(client.algod.sendRawTransaction(signed).do()).rejects.toThrow(reason);
  });
});

test('a group is confirmed completely or not at all, and pays its fees together', async () => {
  const before = await balance(bob.address);
  // Fees count for the group as a whole: 2000 from one transaction covers the minimum of 1000 for
  // each of the two. flatFee makes the SDK take the 0 as it is.
  const free = { fee: 0, flatFee: true };
  const paying = { fee: 2000, flatFee: true };
  // The first payment would succeed alone. Only the second one overspends, so an unchanged balance
  // shows that the first was undone.
  const failing = [
    payment({ amount: 1, params: paying }),
    payment({ amount: 10n ** 15n, params: free }),
  ];
  await expect(client.send(alice, ...failing)).rejects.toThrow('overspend');
  expect(await balance(bob.address)).toBe(before);
  await client.send(
    alice,
    payment({ amount: 1, params: paying }),
    payment({ amount: 2, params: free }),
  );
  expect(await balance(bob.address)).toBe(before + 3n);
});

// Each row makes a transfer to oneself of the whole balance plus `more`, so 0 is the largest
// amount that works and 1 is too much.
test.each([
  [
    'coins',
    /overspend/,
    (more: number) => {
      // Leaves out the fee of 1000, which is taken from the same balance. In the group below, the
      // payment of 5 and its own fee come off first, so the coins fall short by 1 + 5 + 1000 =
      // 1006.
      const left = devnet.world.chains.zun.ledger.balance(alice.address) - 1000n;
      return payment({ amount: left + BigInt(more), receiver: alice.address });
    },
  ],
  [
    'an asset',
    /underflow/,
    (more: number) => {
      // Fees are paid in coins and don't touch this balance, so here the transfer falls short by
      // exactly 1.
      const { amount } = devnet.world.chains.zun.ledger.holdings.of(alice.address).get(302190)!;
      return transfer(alice, alice.address, Number(amount) + more);
    },
  ],
])(
  'a transfer of %s to oneself fails the group without a sufficient balance',
  async (_, reason, sendToSelf) => {
    // Shows that the full amount is accepted, so the later refusal is due to the additional unit.
    // The amount is then computed again from the ledger for the group.
    await client.send(alice, sendToSelf(0));
    const before = await balance(bob.address);
    await expect(client.send(alice, payment({ amount: 5 }), sendToSelf(1))).rejects.toThrow(reason);
    expect(await balance(bob.address)).toBe(before);
  },
);

test('only the auth address signs for a rekeyed account, until it is rekeyed back', async () => {
  const [dave, receiver] = [person('dave'), carol.address];
  const own = { sender: dave.address, receiver, amount: 1 };
  // Dave still signs this one himself, as the new auth address counts only for later transactions.
  await client.send(dave, payment({ ...own, rekeyTo: carol.address }));
  // Expects dave alone, so no other test may leave an account rekeyed to carol.
  const { accounts } = await client.indexer.searchAccounts().authAddr(carol.address).do();
  expect(accounts.map(({ address }) => address)).toEqual([dave.address]);

  await expect(client.send(dave, payment({ ...own, amount: 2 }))).rejects.toThrow(
    'should have been authorized by',
  );
  // Carol signs, though dave is the sender. Rekeying to the account's own address removes the auth
  // address, so it is reported as undefined and not as dave's.
  await client.send(carol, payment({ ...own, amount: 3, rekeyTo: dave.address }));
  expect((await client.algod.accountInformation(dave.address).do()).authAddr).toBeUndefined();
});

test('an account opts in to an asset, and opts out by closing it to its creator', async () => {
  const asset = (fields: object) =>
    makeAssetCreateTxnWithSuggestedParamsFromObject({
      sender: bob.address,
      total: 10,
      decimals: 0,
      defaultFrozen: false,
      suggestedParams,
      ...fields,
    });
  // Bob is both the creator and the freeze address, which the freezing and the closing below
  // depend on.
  const { assetIndex } = await client.send(bob, asset({ freeze: bob.address }));
  const id = Number(assetIndex);
  const holdings = async () =>
    (await client.algod.accountInformation(alice.address).do()).assets!.filter(
      (holding) => holding.assetId === assetIndex,
    );

  // The transfer of 0 to herself opts alice in. Without it, bob's transfer of 4 would be refused.
  await client.send(alice, transfer(alice, alice.address, 0, { assetIndex: id }));
  await client.send(bob, transfer(bob, alice.address, 4, { assetIndex: id }));
  expect(await holdings()).toMatchObject([{ amount: 4n, isFrozen: false }]);

  const freeze = makeAssetFreezeTxnWithSuggestedParamsFromObject({
    sender: bob.address,
    assetIndex: id,
    freezeTarget: alice.address,
    frozen: true,
    suggestedParams,
  });
  await client.send(bob, freeze);
  await expect(
    client.send(alice, transfer(alice, bob.address, 1, { assetIndex: id })),
  ).rejects.toThrow(`asset ${id} frozen in ${alice.address}`);
  // An amount of 0 isn't stopped by the freeze, and the remaining 4 may leave the frozen holding
  // because bob created the asset.
  await client.send(
    alice,
    transfer(alice, bob.address, 0, { assetIndex: id, closeRemainderTo: bob.address }),
  );
  expect(await holdings()).toEqual([]);
});

test('a holding can be closed to its own account only when it is empty', async () => {
  const id = createAsset(devnet.world.chains.zun, {
    name: 'Thing',
    unitName: 'T',
    total: 10n,
    decimals: 0,
  });
  const close = (amount: number) =>
    transfer(alice, bob.address, amount, { assetIndex: id, closeRemainderTo: alice.address });
  // Bob needs a holding as well, as he receives the first part of each closing transfer.
  for (const { address } of [alice, bob]) giveAsset(devnet.world.chains.zun, id, address, 4n);
  // Of her 4 units, 3 go to bob and 1 is closed to alice herself, so it stays and the closing
  // fails. The 3 must be returned too, or the next transfer of 4 would fail.
  await expect(client.send(alice, close(3))).rejects.toThrow(
    `asset ${id} not zero (1) after closing`,
  );
  await client.send(alice, close(4));
  const { assets } = await client.algod.accountInformation(alice.address).do();
  expect(assets!.some(({ assetId }) => Number(assetId) === id)).toBe(false);
});

test('on a congested network transactions stay in the pool, and only one per lease is accepted', async () => {
  const chain = devnet.world.chains.zun;
  // A lease belongs to its sender, so all payments with it come from carol. They differ in their
  // amounts, so a refusal is about the lease and not about a repeated transaction.
  const lease = new Uint8Array(32).fill(7);
  const leased = (amount: number) =>
    makePaymentTxnWithSuggestedParamsFromObject({
      sender: carol.address,
      receiver: bob.address,
      amount,
      lease,
      suggestedParams,
    });
  const send = (txn: Transaction) =>
    client.algod.sendRawTransaction(txn.signTxn(carol.secretKey)).do();
  const getPending = (id: string) => client.algod.pendingTransactionInformation(id).do();
  const before = await balance(bob.address);

  // While the chain is congested, an accepted transaction waits in the pool: it has no confirmed
  // round and changes no balance, but already holds its lease.
  chain.isCongested = true;
  const { txid } = await send(leased(1));
  await expect(send(leased(2))).rejects.toThrow('using an overlapping lease');
  expect(await getPending(txid)).toMatchObject({ poolError: '', confirmedRound: undefined });
  const { topTransactions } = await client.algod.pendingTransactionByAddress(carol.address).do();
  expect(topTransactions.map(({ txn }) => txn.txID())).toEqual([txid]);
  expect(await balance(bob.address)).toBe(before);

  // No transaction is sent and no round advanced here, so ending the congestion has to be enough
  // for the waiting payment to be confirmed.
  chain.isCongested = false;
  expect((await getPending(txid)).confirmedRound).toBeGreaterThan(0n);
  expect(await balance(bob.address)).toBe(before + 1n);
  // Confirmation doesn't free the lease. It is held until the last valid round of the first
  // payment.
  await expect(send(leased(3))).rejects.toThrow('using an overlapping lease');
  // Goes past that last valid round. The old parameters have expired with it, so new ones are
  // needed before the payment of 3, refused above, can succeed.
  chain.advance(1001);
  suggestedParams = await client.algod.getTransactionParams().do();
  await send(leased(3));
});

test('an expired transaction is removed from the pool with a reason', async () => {
  const chain = devnet.world.chains.zun;
  chain.isCongested = true;
  // Valid for 100 more rounds, so advancing by 101 passes the end by one.
  const txn = payment({ amount: 9, params: { lastValid: chain.lastRound + 100 } });
  const { txid } = await client.algod.sendRawTransaction(txn.signTxn(alice.secretKey)).do();
  chain.advance(101);
  // The congestion may end only after the rounds have passed, or the payment would be confirmed
  // while still valid.
  chain.isCongested = false;
  const { poolError, confirmedRound } = await client.algod.pendingTransactionInformation(txid).do();
  expect(poolError).toMatch('txn dead');
  expect(confirmedRound).toBeUndefined();
});

test('an account that registers keys is online', async () => {
  // The keys are just filler bytes in the lengths that Algorand uses: 32 for voting and selection,
  // 64 for state proofs.
  const keys = makeKeyRegistrationTxnWithSuggestedParamsFromObject({
    sender: bob.address,
    voteKey: new Uint8Array(32).fill(1),
    selectionKey: new Uint8Array(32).fill(2),
    stateProofKey: new Uint8Array(64).fill(3),
    voteFirst: 1,
    voteLast: 1000,
    voteKeyDilution: 32,
    suggestedParams,
  });
  await client.send(bob, keys);
  const { status, participation } = await client.algod.accountInformation(bob.address).do();
  expect(status).toBe('Online');
  expect(participation).toMatchObject({ voteLastValid: 1000n, voteKeyDilution: 32n });
});
