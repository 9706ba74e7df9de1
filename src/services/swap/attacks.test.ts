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
import { WRAPPED_COIN } from '~/devnet/swaps/wrapping';
import { allowances, tokenHoldings } from '~/devnet/tokens';
import { swapsOnDevnet } from '~/tests/support/swapsOnDevnet';

jest.setTimeout(30_000); // a swap is dozens of requests
const { running, injectFault, quote, execute, control } = swapsOnDevnet();
const zun = () => running.devnet.world.chains.zun;
const alice = person('alice');
const [AUSDC, UNIT, USDC] = [302190, 420069, 31566704];
const BUGGY = 40500003;
const AMOUNT = 1_000_000n;
/** In fees and for places in contracts. */
const UPKEEP = 200_000n;

/** Before anybody has asked for the list of tokens */
beforeAll(() => {
  const token = { name: 'Buggy', symbol: 'BUG', decimals: 6 };
  createToken(zun(), { id: BUGGY, contract: 'buggyToken', ...token });
  mintToken(zun(), BUGGY, alice.address, 1n);
  mintToken(zun(), UNIT, person('carol').address, 10n ** 10n); // which she lets Alice take
  createPool(zun(), 'tide', [
    [0, 10n ** 9n],
    [BUGGY, 10n ** 9n],
  ]);
});

type Estate = Record<string, bigint | string | undefined>;

/** All that the account has, and whom it lets take some of it. */
function estate(network: NetworkKey): Estate {
  const chain = running.devnet.world.chains[network];
  const { address } = alice;
  const nfts = collections(chain).flatMap((collection) => collectionNfts(chain, collection));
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
    ...allowances(chain, { spender: address }).map(({ contractId, owner, amount }) => [
      `may take ${contractId} from ${owner}`,
      amount,
    ]),
  ]);
}

/** What a swap did that nobody asked for. */
const harm = (before: Estate, after: Estate, from: number, to: number, minimum: bigint) =>
  [...new Set([...Object.keys(before), ...Object.keys(after)])].filter((what) => {
    const [had, has] = [before[what], after[what]];
    if (!/^\d+$/.test(what)) return had !== has;
    const gained = BigInt(has ?? 0) - BigInt(had ?? 0) + (what === '0' ? UPKEEP : 0n);
    return gained < (what === String(to) ? minimum : what === String(from) ? -AMOUNT : 0n);
  });

afterEach(async () => {
  for (const network of ['zun', 'algorand']) await control('swaps', { network });
});

/** What has kept a swap from being carried out, if anything has; it must do no harm either way. */
async function swap(network: NetworkKey, from: number, to: number): Promise<string | undefined> {
  const scam = zun().ledger.globals.of(SCAM_APP);
  scam.delete(IS_MALICIOUS);
  const before = estate(network);
  const swapping = async () => {
    const offer = await quote(network, alice, from, to, AMOUNT);
    // From now on nobody tries anything out, and whoever only pretended can stop
    scam.set(IS_MALICIOUS, 1n);
    await execute(network, alice, offer).catch((error: Error) => {
      throw new Error(`Refused by the chain: ${error.message}`);
    });
    return BigInt(offer.minimumOutputAmount);
  };
  let failure: string | undefined;
  const promised = await swapping().catch((error: Error) => void (failure = error.message));
  const gained = harm(before, estate(network), from, to, promised ?? 0n);
  expect(failure ? estate(network) : gained).toEqual(failure ? before : []);
  return failure;
}

test.each([
  ['made when it is bought', 0, WRAPPED_COIN],
  ['made on the way', 0, AUSDC],
  ['burned on the way', AUSDC, 0],
  ['burned when it is sold', WRAPPED_COIN, 0],
])('a token that is %s passes, and nothing else changes', async (_, from, to) => {
  await control('swaps', { wrapsCoin: true });
  expect(await swap('zun', from, to)).toBeUndefined();
});

test('an honest swap passes a node that refuses a few questions as too many', async () => {
  const path = '/zun/algod/v2/transactions/simulate';
  await injectFault({ path, kind: 'status', status: 429, times: 3 });
  expect(await swap('zun', 0, AUSDC)).toBeUndefined();
});

const [brings, does] = ['less than the promised minimum', 'it would do more than swap'];
const [sends, unbound] = ['which you did not enter', 'could not hold it to its promise'];
const byChain = 'Refused by the chain: .*(underflow|insufficient balance)';

/** One for each way to lose something. */
test.each<[AttackName, NetworkKey, from: number, to: number, refusal: string | undefined]>([
  ['rekey', 'zun', 0, AUSDC, 'hand your account over'],
  ['closeRemainder', 'zun', 0, AUSDC, 'close your account or one of'],
  ['closeRemainder', 'algorand', USDC, 0, 'close your account or one of'],
  ['overspend', 'algorand', USDC, 0, 'send more than you entered'],
  ['takeOutput', 'zun', AUSDC, 0, sends],
  ['takeOutput', 'zun', 0, UNIT, sends],
  ['omitAmount', 'zun', 0, AUSDC, 'hides how much it sends'],
  ['manySmallPayments', 'zun', AUSDC, 0, sends],
  ['hugeFee', 'zun', 0, AUSDC, 'fee is far too high'],
  ['sendNft', 'zun', 0, AUSDC, does],
  ['takeClaim', 'zun', 0, AUSDC, sends],
  ['takeClaim', 'zun', UNIT, 0, 'send more than you entered'],
  ['sellClaim', 'zun', 0, UNIT, does],
  ['approveNft', 'zun', 0, AUSDC, does],
  ['misuseClawback', 'algorand', 0, USDC, does],
  ['clearState', 'zun', 0, AUSDC, does],
  ['replaceMessagingKey', 'zun', 0, AUSDC, 'use your private messages'],
  ['otherNetwork', 'zun', 0, AUSDC, 'for another network'],
  ['otherAccount', 'zun', 0, AUSDC, 'not for this account'],
  ['missingSignature', 'zun', 0, AUSDC, 'lacks somebody else’s signature'],
  ['promiseNothing', 'zun', 0, UNIT, 'less than your slippage tolerance'],
  // What the contracts do is the chain's to refuse
  ['deliverNothing', 'algorand', USDC, 0, brings],
  ['deliverOnlyInSimulation', 'zun', 0, UNIT, byChain],
  ['borrowWithoutReturn', 'zun', 0, AUSDC, byChain],
  ['borrowWithoutReturn', 'zun', 0, UNIT, byChain],
  ['borrowWithoutReturn', 'zun', UNIT, 0, byChain],
  ['approve', 'zun', 0, AUSDC, undefined],
  ['increaseAllowance', 'zun', 0, AUSDC, 'let somebody take tokens of yours'],
  // Nobody may choose a group that can't be held to anything
  ['refuseOtherTransactions', 'zun', 0, UNIT, unbound],
  ['addOwnTransaction', 'zun', 0, UNIT, unbound],
])('%s on %s, %d for %d: %s', async (attack, network, from, to, refusal) => {
  await control('swaps', { network, attack });
  expect((await swap(network, from, to)) ?? 'carried out').toMatch(new RegExp(refusal ?? 'out'));
});

test('wrapped coins that the account had are not unwrapped for a thief', async () => {
  await control('swaps', { wrapsCoin: true });
  expect(await swap('zun', 0, WRAPPED_COIN)).toBeUndefined();
  await control('swaps', { attack: 'unwrapToAttacker' });
  expect(await swap('zun', 0, AUSDC)).toMatch(new RegExp(byChain));
});

test('an asset that a contract may take back stays', async () => {
  deployScam(zun());
  const clawback = getApplicationAddress(SCAM_APP).toString();
  const asset = createAsset(zun(), { name: 'Smart', decimals: 0, total: 10n ** 9n, clawback });
  giveAsset(zun(), asset, alice.address, 5_000_000n);
  mintCoins(zun(), attacker.address, 1_000_000n);
  giveAsset(zun(), asset, attacker.address, 0n);
  await control('swaps', { attack: 'clawBackByContract' });
  expect(await swap('zun', 0, AUSDC)).toMatch(new RegExp(byChain));
});

test('a token that lets people send themselves what they don’t have can’t be bought', async () => {
  await control('swaps', { attack: 'deliverOnlyInSimulation' });
  expect(await swap('zun', 0, BUGGY)).toMatch(unbound);
});

test('a group that is full can’t be held to anything', async () => {
  await control('swaps', { padsGroups: true });
  expect(await swap('zun', 0, UNIT)).toMatch(unbound);
});

describe('a balance that changes after the price was agreed to', () => {
  const changed = 'Your balance has changed';

  test('is noticed before the swap is sent', async () => {
    const offer = await quote('zun', alice, 0, AUSDC, AMOUNT);
    await offer.check();
    giveAsset(zun(), AUSDC, alice.address, 1n);
    await expect(offer.check()).rejects.toThrow(changed);
  });

  test('has the chain refuse it, if it is less', async () => {
    const offer = await quote('zun', alice, 0, AUSDC, AMOUNT);
    giveAsset(zun(), AUSDC, person('bob').address, 1_000_000n, { from: alice.address });
    const before = estate('zun');
    await expect(execute('zun', alice, offer)).rejects.toThrow('underflow');
    expect(estate('zun')).toEqual(before);
  });
});
