import { createToken, mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { TransactionSummaryItem } from './types';

const { running, injectFault } = networkOnDevnet();
jest.spyOn(console, 'warn').mockReturnValue();

const [AUSDC, NIGHT_BIRDS, GUESTBOOK] = [395614, 40400002, 40400000];

const callOf = (calledContract: number, changes: Partial<TransactionSummaryItem> = {}) =>
  ({
    ...{ from: person('alice').address, networkId: 'zun-mainnet', risks: [], isOwn: true },
    ...{ calledContract, ...changes },
  }) as unknown as TransactionSummaryItem;

async function risksOf(items: TransactionSummaryItem[]) {
  const { lookUpRisks, withLookedUpRisks } = await import('./lookedUpRisks');
  const reviewed = withLookedUpRisks(items, await lookUpRisks(items));
  return reviewed.map(({ risks }) => risks.map(({ title }) => title).join());
}

test('an unknown call of a token or collection that the account owns something of is a risk', async () => {
  const { zun } = running.devnet.world.chains;
  const notOwned = createToken(zun, { name: 'Other', symbol: 'OTHER', decimals: 0 });
  const calls = [AUSDC, notOwned, NIGHT_BIRDS, GUESTBOOK].map((id) => callOf(id));
  expect(await risksOf([...calls, callOf(AUSDC, { isOwn: false })])).toEqual([
    'May move or give away your aUSDC',
    '',
    `May move or give away your NFTs of collection ${NIGHT_BIRDS}`,
    '',
    '',
  ]);
});

test('the risk is shown even if the name of the token is unknown', async () => {
  await injectFault({ path: '/lodan/*', kind: 'status', status: 400 });
  expect(await risksOf([callOf(AUSDC)])).toEqual([`May move or give away your token ${AUSDC}`]);
});

test('a call on the other network with the same id hides no risk', async () => {
  const elsewhere = callOf(AUSDC, { networkId: 'algorand-mainnet' });
  expect(await risksOf([callOf(AUSDC), elsewhere])).toEqual([
    'May move or give away your aUSDC',
    '',
  ]);
});

test('a call that can’t be checked is a risk, as its author may have caused that', async () => {
  const withoutCoins = person('nobody').address;
  mintToken(running.devnet.world.chains.zun, AUSDC, withoutCoins, 1n);
  expect(await risksOf([callOf(AUSDC, { from: withoutCoins })])).toEqual(['Could not be checked']);
  await injectFault({ path: '/zun/algod/*', kind: 'status', status: 500 });
  expect(await risksOf([callOf(AUSDC)])).toEqual(['Could not be checked']);
});

test('a node that refuses a few requests because of its rate limit is asked again', async () => {
  await injectFault({ path: '/zun/algod/*', kind: 'status', status: 429, times: 2 });
  expect(await risksOf([callOf(GUESTBOOK)])).toEqual(['']);
});
