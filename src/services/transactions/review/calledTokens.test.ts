import { createToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { TransactionSummaryItem } from './types';

const { running, injectFault } = networkOnDevnet();
jest.spyOn(console, 'warn').mockReturnValue();

const [AUSDC, NIGHT_BIRDS, GUESTBOOK] = [395614, 40400002, 40400000];

const callOf = (calledContract: number, isOwn = true) =>
  ({
    ...{ from: person('alice').address, networkId: 'zun-mainnet', risks: [], isOwn },
    calledContract,
  }) as unknown as TransactionSummaryItem;

async function risksOf(items: TransactionSummaryItem[]) {
  const { readCalledTokens, withCalledTokens } = await import('./calledTokens');
  const reviewed = withCalledTokens(items, await readCalledTokens(items));
  return reviewed.map(({ risks }) => risks.map(({ title }) => title).join());
}

test('an unknown call of a token or collection that the account owns something of is a risk', async () => {
  const { zun } = running.devnet.world.chains;
  const notOwned = createToken(zun, { name: 'Other', symbol: 'OTHER', decimals: 0 });
  const calls = [AUSDC, notOwned, NIGHT_BIRDS, GUESTBOOK].map((id) => callOf(id));
  expect(await risksOf([...calls, callOf(AUSDC, false)])).toEqual([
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
