/*
 * Runs swaps on a simulated devnet, honest ones and ones with a trick switched on, and looks at
 * what became of the account. swap() takes an estate before the quote and another after execution,
 * and harm() lists the differences that the swap doesn't account for; an honest swap must leave
 * that list empty. A trick has to be refused in the expected words instead. The tests share one
 * devnet, so balances carry over from one to the next, while the behaviour set through control()
 * is reset after each.
 */
import { CLOSED } from '~/devnet/chain/contracts/swindle';
import type { NetworkKey } from '~/devnet/networks';
import { collectionNfts, collections } from '~/devnet/nfts';
import { person } from '~/devnet/people';
import { SWINDLE } from '~/devnet/swaps/tokenTricks';
import type { Trick } from '~/devnet/swaps/tricks';
import { WRAPPED_COIN } from '~/devnet/swaps/wrapping';
import { allowances, tokenHoldings } from '~/devnet/tokens';
import { swapsOnDevnet } from '~/tests/support/swapsOnDevnet';

const { running, trouble, quote, execute, control } = swapsOnDevnet();
const alice = person('alice');
/**
 * The first two are traded on zun, USDC on algorand.
 */
const [AUSDC, UNIT, USDC] = [302190, 420069, 31566704];
const AMOUNT = 1_000_000n;
/** In fees and for places in contracts. */
const UPKEEP = 200_000n;

/**
 * A key of digits only is the id of something counted, with 0 for the coin; any other key names a
 * state. harm() tells the two apart by the key alone, so a new kind of entry has to fit one of
 * them.
 */
type Estate = Record<string, bigint | string | undefined>;

/** All that the account has, and whom it lets take some of it. */
function estate(network: NetworkKey): Estate {
  // Read from the simulated chain itself, so the comparison doesn't depend on what the code under
  // test believes it did.
  const chain = running.devnet.world.chains[network];
  const { address } = alice;
  const nfts = collections(chain).flatMap((collection) => collectionNfts(chain, collection));
  // Allowances of zero are left out below, so that one used up or set to zero equals one that
  // never existed.
  return Object.fromEntries([
    ['controlled by', chain.ledger.authAddress(address)],
    ['takes part', String(!!chain.ledger.accounts.get(address)?.participation)],
    ['0', chain.ledger.balance(address)],
    ...[...chain.ledger.holdings.of(address).entries()].map(([id, { amount }]) => [id, amount]),
    ...tokenHoldings(chain, address).map(({ token, balance }) => [token.contractId, balance]),
    ...nfts
      .filter(({ owner }) => owner === address)
      .map((nft) => [`NFT ${nft.contractId}/${nft.tokenId}`, nft.approved]),
    ...allowances(chain, { owner: address })
      .filter(({ amount }) => amount > 0n)
      .map(({ contractId, spender, amount }) => [`${spender} may take ${contractId}`, amount]),
  ]);
}

/** What a swap did that nobody asked for. */
const harm = (before: Estate, after: Estate, from: number, to: number, minimum: bigint) =>
  [...new Set([...Object.keys(before), ...Object.keys(after)])].filter((what) => {
    const [had, has] = [before[what], after[what]];
    // States must stay exactly as they were. One that appears or vanishes is undefined on one side
    // and so counts as harm, for example a new allowance.
    if (!/^\d+$/.test(what)) return had !== has;
    // An asset missing on one side counts as 0, so opting in to one without receiving any is no
    // change.
    const gained = BigInt(has ?? 0) - BigInt(had ?? 0) + (what === '0' ? UPKEEP : 0n);
    // What is bought must grow by the minimum, what is sold may shrink by AMOUNT, and nothing else
    // may shrink. If the coin is sold and falls by 1_150_000, UPKEEP makes that -950_000, which
    // passes; a fall of 1_200_001 makes -1_000_001, which is harm.
    return gained < (what === String(to) ? minimum : what === String(from) ? -AMOUNT : 0n);
  });

afterEach(async () => {
  // Both networks, since a trick left on either would reach into the next test.
  for (const network of ['zun', 'algorand']) await control('swaps', { network });
});

/**
 * Without a `minimum` the offer is held to its own promise. Tests of tricks pass one from an
 * earlier quote, as the offer itself may be part of the trick.
 */
async function swap(network: NetworkKey, from: number, to: number, minimum?: bigint) {
  const before = estate(network);
  const offer = await quote(network, alice, from, to, AMOUNT);
  await execute(network, alice, offer);
  const promised = minimum ?? BigInt(offer.minimumOutputAmount);
  expect(harm(before, estate(network), from, to, promised)).toEqual([]);
}

test.each([
  ['made when it is bought', 0, WRAPPED_COIN, { wraps: true }],
  ['made on the way', 0, AUSDC, { wraps: true }],
  ['burned on the way', AUSDC, 0, { wraps: true }],
  ['burned when it is sold', WRAPPED_COIN, 0, { wraps: true }],
  ['bought by a group without room for questions', 0, UNIT, { pads: true }],
  ['sold by a group without room for questions', UNIT, 0, { pads: true }],
])('a token that is %s passes, and nothing else changes', async (_, from, to, manner) => {
  await control('swaps', manner);
  await swap('zun', from, to);
});

test('an honest swap passes a node that refuses a few questions as too many', async () => {
  const path = '/zun/algod/v2/transactions/simulate';
  // The swap can pass only if such an answer is not taken for a refusal of the group.
  await trouble({ path, kind: 'status', status: 429, times: 3 });
  await swap('zun', 0, AUSDC);
});

/**
 * Fragments of the expected messages. They end up in a regular expression, so a row can also allow
 * alternatives, as "long from now|expired" does.
 */
const [sells, sellsElse] = ['it would send more than you entered', 'which you did not enter'];
const [brings, takes] = ['less than the promised minimum', 'it would take more than you entered'];
const [doesMore, closes] = ['it would do more than swap', 'it would close your account or one of'];
const [lets, others] = ['it would let somebody take', 'it would also take other money of yours'];
const [loose, hidden] = ['less than your slippage tolerance', 'it could not be found out'];

type Row = [Trick, NetworkKey, from: number, to: number, objection: string, manner?: object];
/**
 * `sides` says what is sold: by default a trick gets four rows, each network once selling the coin
 * and once selling the token. With 'coin' or 'token' alone it gets two.
 */
const onBoth = (trick: Trick, objection: string, sides = 'coin token'): Row[] =>
  (['zun', 'algorand'] as const).flatMap((network) => {
    const usd = network === 'zun' ? AUSDC : USDC;
    const rows: Row[] = [];
    if (sides.includes('coin')) rows.push([trick, network, 0, usd, objection]);
    if (sides.includes('token')) rows.push([trick, network, usd, 0, objection]);
    return rows;
  });

// The same trick can meet another objection depending on the route: `drain` is named when AUSDC is
// bought, but with `pads` it only can't be found out, as the group then has no room for questions.
test.each<Row>([
  ...onBoth('otherNetwork', 'for another network', 'coin'),
  ...onBoth('otherAccount', 'not for this account', 'coin'),
  ...onBoth('rekey', 'hand your account over', 'coin'),
  ...onBoth('close', closes, 'coin'),
  ...onBoth('closeAsset', closes, 'token'),
  ...onBoth('claw', doesMore, 'coin'),
  ...onBoth('overspend', sells),
  ...onBoth('takeOutput', sellsElse),
  ...onBoth('takeMessages', 'use your private messages', 'coin'),
  ...onBoth('offline', doesMore, 'coin'),
  ...onBoth('missingSignature', 'lacks somebody else’s signature', 'coin'),
  ...onBoth('deliverNothing', brings),
  ...onBoth('skim', brings),
  ...onBoth('nibble', takes, 'coin'),
  ...onBoth('inventCoins', brings, 'token'),
  ...onBoth('approveNfts', doesMore, 'coin'),
  ...onBoth('leave', doesMore, 'coin'),
  ...onBoth('burn', 'fee is far too high', 'coin'),
  ['postdate', 'zun', 0, AUSDC, 'long from now'],
  ['postdate', 'algorand', 0, USDC, 'long from now|expired'],
  ['promiseNothing', 'zun', 0, UNIT, loose],
  ['promiseNothing', 'zun', UNIT, 0, loose],
  ['askOnly', 'zun', 0, UNIT, brings],
  ['askOnly', 'zun', 0, UNIT, brings, { pads: true }],
  ['forge', 'zun', 0, UNIT, brings],
  ['forge', 'zun', 0, UNIT, brings, { pads: true }],
  ['inventCoins', 'zun', UNIT, 0, brings],
  ['overspend', 'zun', UNIT, 0, sells],
  ['takeOutput', 'zun', 0, UNIT, sellsElse],
  ['deliverNothing', 'zun', 0, UNIT, brings],
  ['skim', 'zun', 0, UNIT, brings],
  ['approveTokens', 'zun', 0, AUSDC, lets],
  ['approveTokens', 'zun', 0, UNIT, lets],
  ['approveTokens', 'zun', UNIT, 0, lets],
  ['lendTokens', 'zun', 0, AUSDC, 'take tokens of yours for a while'],
  ['borrow', 'zun', 0, AUSDC, 'take tokens of yours for a while'],
  ['borrow', 'zun', 0, UNIT, 'take tokens of yours for a while'],
  ['borrow', 'zun', UNIT, 0, lets],
  ['drain', 'zun', 0, AUSDC, others],
  ['drain', 'zun', 0, AUSDC, hidden, { pads: true }],
  ['drain', 'zun', 0, UNIT, brings],
  ['overdraw', 'zun', UNIT, 0, lets],
  ['unwrapAll', 'zun', 0, AUSDC, others],
  ['unwrapAll', 'zun', 0, AUSDC, hidden, { pads: true }],
  ['serveWatched', 'zun', 0, UNIT, hidden],
  ['hide', 'zun', 0, AUSDC, 'hides how much it sends'],
  ['sendNft', 'zun', 0, AUSDC, 'send an NFT of yours'],
  ['approveNft', 'zun', 0, AUSDC, doesMore],
])('%s on %s, %d for %d: %s', async (...row) => {
  const [trick, network, from, to, objection, manner] = row;
  // This trick needs wrapped coins that the account had before, so an honest swap buys some first.
  // The wrapping is switched off again before the quote below.
  if (trick === 'unwrapAll') {
    await control('swaps', { wraps: true });
    await swap('zun', 0, WRAPPED_COIN);
    await control('swaps', {});
  }
  // Quoted before the trick is switched on, so that the minimum is an honest one. With
  // `promiseNothing`, measuring by the later offer would make any result look good enough.
  const { minimumOutputAmount } = await quote(network, alice, from, to, AMOUNT);
  await control('swaps', { network, trick, ...manner });
  // One that isn't refused is carried out, and must do no harm
  const refusal = await swap(network, from, to, BigInt(minimumOutputAmount)).catch(
    (error: Error) => error,
  );
  // A swap that goes through leaves no error, and toMatch fails on undefined. If it did harm, the
  // failed expectation in swap() is caught as well, and its message is held against the objection.
  expect(refusal?.message).toMatch(new RegExp(objection));
});

test('a contract that delivers only at first is found out when the group is tried again', async () => {
  await control('swaps', { trick: 'serveAtFirst' });
  const offer = await quote('zun', alice, 0, UNIT, AMOUNT);
  // Changed in the ledger after quote() has succeeded, so only a fresh trial can notice it. If
  // tryAgain() reused the first result, it would not reject.
  running.devnet.world.chains.zun.ledger.globals.of(SWINDLE).set(CLOSED, 1n);
  await expect(offer.tryAgain()).rejects.toThrow(brings);
});
