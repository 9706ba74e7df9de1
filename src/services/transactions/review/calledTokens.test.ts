import { createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { TransactionSummaryItem } from './types';

const { running, injectFault } = networkOnDevnet();
jest.spyOn(console, 'warn').mockReturnValue();

const [AUSDC, NIGHT_BIRDS, GUESTBOOK] = [395614, 40400002, 40400000];

const callOf = (calledContract: number, changes: Partial<TransactionSummaryItem> = {}) =>
  ({
    from: person('alice').address,
    networkId: 'zun-mainnet',
    risks: [],
    isOwn: true,
    calledContract,
    ...changes,
  }) as unknown as TransactionSummaryItem;

async function risksOf(items: TransactionSummaryItem[]) {
  const { lookUpRisks, withLookedUpRisks } = await import('./lookedUpRisks');
  const reviewed = withLookedUpRisks(items, await lookUpRisks(items));
  return reviewed.map(({ risks }) =>
    risks.map((risk) => `${risk.threatens}: ${risk.title}. ${risk.explanation}`).join(),
  );
}
const mayTake = (kind: string, which: string) =>
  `assets: May move or give away your ${kind}. Nobody can tell what this call does with ${which}, now or later.`;
const notChecked = expect.stringMatching('^assets: Could not be checked');

test('an unknown call of a token or collection that the account owns something of is a risk', async () => {
  const { zun } = running.devnet.world.chains;
  const notOwned = createToken(zun, { name: 'Other', symbol: 'OTHER', decimals: 0 });
  const calls = [AUSDC, notOwned, NIGHT_BIRDS, GUESTBOOK].map((id) => callOf(id));
  expect(await risksOf([...calls, callOf(AUSDC, { isOwn: false })])).toEqual([
    mayTake('tokens', '“aUSDC”'),
    '',
    mayTake('NFTs', `those of collection ${NIGHT_BIRDS}`),
    '',
    '',
  ]);
});

test('the risk is shown even if the name of the token is unknown', async () => {
  await injectFault({ path: '/lodan/*', kind: 'status', status: 400 });
  expect(await risksOf([callOf(AUSDC)])).toEqual([mayTake('tokens', `token ${AUSDC}`)]);
});

test('a call on the other network with the same id hides no risk', async () => {
  const elsewhere = callOf(AUSDC, { networkId: 'algorand-mainnet' });
  expect(await risksOf([callOf(AUSDC), elsewhere])).toEqual([mayTake('tokens', '“aUSDC”'), '']);
});

test('a call that can’t be checked is a risk, as its author may have caused that', async () => {
  const withoutCoins = person('nobody').address;
  mintToken(running.devnet.world.chains.zun, AUSDC, withoutCoins, 1n);
  expect(await risksOf([callOf(AUSDC, { from: withoutCoins })])).toEqual([notChecked]);
  await injectFault({ path: '/zun/algod/*', kind: 'status', status: 500 });
  expect(await risksOf([callOf(AUSDC)])).toEqual([notChecked]);
});

test('a node that refuses a few requests because of its rate limit is asked again', async () => {
  await injectFault({ path: '/zun/algod/*', kind: 'status', status: 429, times: 2 });
  expect(await risksOf([callOf(GUESTBOOK)])).toEqual(['']);
});
