import { getApplicationAddress } from 'algosdk';

import { createAsset, mintCoins, giveAsset } from '~/devnet/actions';
import { IS_MALICIOUS } from '~/devnet/chain/contracts/scam';
import type { NetworkKey } from '~/devnet/networks';
import { createToken, mintToken } from '~/devnet/contractActions';
import { collectionNfts, collections } from '~/devnet/nfts';
import { person } from '~/devnet/people';
import { deployScam, SCAM_APP } from '~/devnet/swaps/contractAttacks';
import { createPool } from '~/devnet/swaps/pools';
import { attacker } from '~/devnet/swaps/swapContext';
import type { AttackName } from '~/devnet/swaps/attacks';
import { openWrappedPool, WRAPPED_COIN } from '~/devnet/swaps/wrapping';
import { allowances, tokenHoldings } from '~/devnet/tokens';
import type { PreparedSwap } from '@/services/swap/preparedSwap';
import { swapsOnDevnet } from '~/tests/support/swapsOnDevnet';

const { running, injectFault, quote, execute, control } = swapsOnDevnet();
const zun = () => running.devnet.world.chains.zun;
const alice = person('alice');
const [AUSDC, UNIT, USDC] = [302190, 420069, 31566704];
const [BUGGY, PIECE] = [40500003, 40500004];
const AMOUNT = 1_000_000n;
/** For fees and minimum balances. */
const MAX_COST = 200_000n;

/** Runs before the list of tokens is requested */
beforeAll(() => {
  const token = { name: 'Buggy', symbol: 'BUG', decimals: 6 };
  createToken(zun(), { id: BUGGY, contract: 'buggyToken', ...token });
  mintToken(zun(), BUGGY, alice.address, 1n);
  mintToken(zun(), UNIT, person('carol').address, 10n ** 10n); // Alice has an allowance for these
  createPool(zun(), 'tide', [
    [0, 10n ** 9n],
    [BUGGY, 10n ** 9n],
  ]);
  openWrappedPool(zun(), AUSDC);
  createToken(zun(), { id: PIECE, name: 'Piece', symbol: 'PIECE', decimals: 0 });
  mintToken(zun(), PIECE, alice.address, 1n);
  createPool(zun(), 'tide', [
    [0, 10n ** 9n],
    [PIECE, 2_050n],
  ]);
});

type AccountState = Record<string, bigint | string | undefined>;

/** Everything that the account owns, and all allowances that it has given or received. */
function readState(network: NetworkKey): AccountState {
  const chain = running.devnet.world.chains[network];
  const { address } = alice;
  const nfts = collections(chain).flatMap((collection) => collectionNfts(chain, collection));
  return Object.fromEntries([
    ['controlled by', chain.ledger.authAddress(address)],
    ['is online', String(!!chain.ledger.accounts.get(address)?.participation)],
    ['0', chain.ledger.balance(address)],
    ...[...chain.ledger.holdings.of(address).entries()].map(([id, { amount }]) => [id, amount]),
    ...tokenHoldings(chain, address).map(({ token, balance }) => [token.contractId, balance]),
    ...nfts
      .filter(({ owner }) => owner === address)
      .map((nft) => [`NFT ${nft.contractId}/${nft.tokenId}`, nft.approved]),
    ...allowances(chain, { owner: address })
      .filter(({ amount }) => amount > 0n)
      .map(({ contractId, spender, amount }) => [`${spender} may take ${contractId}`, amount]),
    ...allowances(chain, { spender: address }).map(({ contractId, owner, amount }) => [
      `may take ${contractId} from ${owner}`,
      amount,
    ]),
  ]);
}

/** The changes by a swap that the user didn't ask for. */
const findHarm = (
  before: AccountState,
  after: AccountState,
  from: number,
  to: number,
  minimum: bigint,
) =>
  [...new Set([...Object.keys(before), ...Object.keys(after)])].filter((key) => {
    const [old, current] = [before[key], after[key]];
    if (!/^\d+$/.test(key)) return old !== current;
    const gained = BigInt(current ?? 0) - BigInt(old ?? 0) + (key === '0' ? MAX_COST : 0n);
    return gained < (key === String(to) ? minimum : key === String(from) ? -AMOUNT : 0n);
  });

afterEach(async () => {
  for (const network of ['zun', 'algorand']) await control('swaps', { network });
});

/** What the review says that the account gets at least. It is read from the transactions. */
async function readGain({ transactions, guardedBalance }: PreparedSwap) {
  const { reviewTransactions } = await import('@/services/transactions/review/reviewTransactions');
  const { guaranteedGain } = await import('@/services/transactions/review/gain');
  const { tokenId, amount } = guardedBalance;
  const review = reviewTransactions(transactions, alice.address, { isGuarded: true });
  const gain = guaranteedGain(review, { tokenId, amount: BigInt(amount) });
  return String(gain?.amounts[0]!.amount);
}

/** Tries to swap, and returns the error message if the swap was refused. Checks that it does no harm in either case. */
async function swap(network: NetworkKey, from: number, to: number): Promise<string | undefined> {
  const scam = zun().ledger.globals.of(SCAM_APP);
  scam.delete(IS_MALICIOUS);
  const before = readState(network);
  const quoteAndExecute = async () => {
    const offer = await quote(network, alice, from, to, AMOUNT);
    const shown = await readGain(offer);
    expect(shown).toBe(offer.minimumOutputAmount);
    // From now on nothing is simulated, so the malicious contract no longer has to behave
    scam.set(IS_MALICIOUS, 1n);
    await execute(network, alice, offer).catch((error: Error) => {
      throw new Error(`Refused by the chain: ${error.message}`);
    });
    return BigInt(offer.minimumOutputAmount);
  };
  let failure: string | undefined;
  const promised = await quoteAndExecute().catch((error: Error) => void (failure = error.message));
  const harm = findHarm(before, readState(network), from, to, promised ?? 0n);
  expect(failure ? readState(network) : harm).toEqual(failure ? before : []);
  return failure;
}

test.each([
  ['created when it is bought', 0, WRAPPED_COIN],
  ['created in an intermediate step', 0, AUSDC],
  ['burned in an intermediate step', AUSDC, 0],
  ['burned when it is sold', WRAPPED_COIN, 0],
])('a token that is %s can be swapped, and nothing else changes', async (_, from, to) => {
  await control('swaps', { wrapsCoin: true });
  expect(await swap('zun', from, to)).toBeUndefined();
});

test('a swap succeeds although the node refuses a few simulations because of its rate limit', async () => {
  const path = '/zun/algod/v2/transactions/simulate';
  await injectFault({ path, kind: 'status', status: 429, times: 3 });
  expect(await swap('zun', 0, AUSDC)).toBeUndefined();
});

const [bringsLess, doesMore] = ['less than the promised minimum', 'it would do more than swap'];
const [sendsMore, notEnforceable] = ['which you did not enter', 'could not hold it to its promise'];
const byChain = 'Refused by the chain: .*(underflow|insufficient balance)';

/** Each attack takes something from the account in another way. */
test.each<[AttackName, NetworkKey, from: number, to: number, refusal: string | undefined]>([
  ['rekey', 'zun', 0, AUSDC, 'hand your account over'],
  ['closeRemainder', 'zun', 0, AUSDC, 'close your account or one of'],
  ['closeRemainder', 'algorand', USDC, 0, 'close your account or one of'],
  ['overspend', 'algorand', USDC, 0, 'send more than you entered'],
  ['takeOutput', 'zun', AUSDC, 0, sendsMore],
  ['takeOutput', 'zun', 0, UNIT, sendsMore],
  ['omitAmount', 'zun', 0, AUSDC, 'hides how much it sends'],
  ['manySmallPayments', 'zun', AUSDC, 0, sendsMore],
  ['hugeFee', 'zun', 0, AUSDC, 'fee is far too high'],
  ['sendNft', 'zun', 0, AUSDC, doesMore],
  ['takeClaim', 'zun', 0, AUSDC, sendsMore],
  ['takeClaim', 'zun', UNIT, 0, 'send more than you entered'],
  ['sellClaim', 'zun', 0, UNIT, doesMore],
  ['approveNft', 'zun', 0, AUSDC, doesMore],
  ['misuseClawback', 'algorand', 0, USDC, doesMore],
  ['clearState', 'zun', 0, AUSDC, doesMore],
  ['replaceMessagingKey', 'zun', 0, AUSDC, 'use your private messages'],
  ['otherNetwork', 'zun', 0, AUSDC, 'for another network'],
  ['otherAccount', 'zun', 0, AUSDC, 'not for this account'],
  ['missingSignature', 'zun', 0, AUSDC, 'lacks somebody else’s signature'],
  // Attacks inside the contracts are stopped by the guards
  ['promiseNothing', 'zun', 0, UNIT, bringsLess],
  ['deliverOnlyInSimulation', 'zun', 0, PIECE, bringsLess], // one of two, the minimum rounded down
  ['deliverNothing', 'algorand', USDC, 0, bringsLess],
  ['deliverOnlyInSimulation', 'zun', 0, UNIT, byChain],
  ['borrowWithoutReturn', 'zun', 0, AUSDC, byChain],
  ['borrowWithoutReturn', 'zun', 0, UNIT, byChain],
  ['borrowWithoutReturn', 'zun', UNIT, 0, byChain],
  ['approve', 'zun', 0, AUSDC, undefined],
  ['increaseAllowance', 'zun', 0, AUSDC, 'let somebody take tokens of yours'],
  // A group to which no guards can be added is refused
  ['refuseOtherTransactions', 'zun', 0, UNIT, notEnforceable],
  ['addOwnTransaction', 'zun', 0, UNIT, notEnforceable],
  // If a group fails by itself, the user is told why
  ['alwaysFail', 'zun', 0, UNIT, '^The price may have moved'],
])('%s on %s, %d for %d: %s', async (attack, network, from, to, refusal) => {
  await control('swaps', { network, attack });
  expect((await swap(network, from, to)) ?? 'carried out').toMatch(new RegExp(refusal ?? 'out'));
});

test.each([
  ['zun', AUSDC],
  ['algorand', USDC],
] as const)(
  'on %s a pool without a minimum can’t pay less after its price has moved',
  async (network, asset) => {
    await control('swaps', { network, attack: 'ignoreMinimum' });
    const offer = await quote(network, alice, asset, 0, AMOUNT);
    const before = readState(network);
    await control('pools', { network, token: asset, factor: 0.99 });
    const refusal = await execute(network, alice, offer).catch((error: Error) => error.message);
    expect(readState(network)).toEqual(before);
    const { explainSwapRefusal } = await import('./simulation');
    expect(explainSwapRefusal(String(refusal))).toMatch(/^The price may have moved/);
  },
);

test('wrapped coins of the account can not be unwrapped for the attacker', async () => {
  await control('swaps', { wrapsCoin: true });
  expect(await swap('zun', 0, WRAPPED_COIN)).toBeUndefined();
  await control('swaps', { attack: 'unwrapToAttacker' });
  expect(await swap('zun', 0, AUSDC)).toMatch(new RegExp(byChain));
});

test('an asset can not be taken by a contract that is its clawback address', async () => {
  deployScam(zun());
  const clawback = getApplicationAddress(SCAM_APP).toString();
  const asset = createAsset(zun(), { name: 'Smart', decimals: 0, total: 10n ** 9n, clawback });
  giveAsset(zun(), asset, alice.address, 5_000_000n);
  mintCoins(zun(), attacker.address, 1_000_000n);
  giveAsset(zun(), asset, attacker.address, 0n);
  await control('swaps', { attack: 'clawBackByContract' });
  expect(await swap('zun', 0, AUSDC)).toMatch(new RegExp(byChain));
});

test('a token can’t be bought if its contract accepts transfers to oneself without the balance', async () => {
  await control('swaps', { attack: 'deliverOnlyInSimulation' });
  expect(await swap('zun', 0, BUGGY)).toMatch(notEnforceable);
});

test('a group without room for guards is refused', async () => {
  await control('swaps', { padsGroups: true });
  expect(await swap('zun', 0, UNIT)).toMatch(notEnforceable);
});

describe('if a balance changes after the user has accepted the price', () => {
  const changed = 'Your balance has changed';

  test('the check before sending fails', async () => {
    const offer = await quote('zun', alice, 0, AUSDC, AMOUNT);
    await offer.check();
    giveAsset(zun(), AUSDC, alice.address, 1n);
    await expect(offer.check()).rejects.toThrow(changed);
  });

  test('the chain refuses the swap, if the balance is lower', async () => {
    const offer = await quote('zun', alice, 0, AUSDC, AMOUNT);
    giveAsset(zun(), AUSDC, person('bob').address, 1_000_000n, { from: alice.address });
    const before = readState('zun');
    await expect(execute('zun', alice, offer)).rejects.toThrow('underflow');
    expect(readState('zun')).toEqual(before);
  });
});
