/*
 * Checks how token amounts are worded for the user, against simulated networks. Each test passes
 * summary items through `formatAmounts`, which first reads the labels for the whole list and then
 * formats each amount with them. The tests cover failed lookups, extreme amounts, and symbols or
 * senders chosen to mislead.
 */
import { createAsset } from '~/devnet/actions';
import { createToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from '@/services/network/networks';
import type { Token, TransactionSummaryItem } from './types';

const { running, injectFault } = networkOnDevnet();

/**
 * The cast is needed because only some of the fields of a summary item are filled in. The same
 * amount stands in `amount` and among the details.
 */
const itemWith = (amount: bigint, kind: Token['kind'], id: number, networkId: NetworkId) =>
  ({
    amount: { amount, token: { kind, id } },
    details: [{ label: 'Amount', value: { amount, token: { kind, id } } }],
    from: person('alice').address,
    networkId,
    risks: [],
  }) as unknown as TransactionSummaryItem;

/**
 * The expected texts below match these by position. The third amount is above 2^53, so converting
 * it to a number would lose its final 1.
 */
const items = [
  itemWith(1_500_000n, 'native', 0, 'algorand-mainnet'),
  itemWith(2_500_000n, 'asa', 31566704, 'algorand-mainnet'),
  itemWith(10_000_000_000_000_000_001n, 'asa', 3100000001, 'algorand-mainnet'),
  itemWith(1n, 'arc200', 420069, 'zun-mainnet'),
  itemWith(10n ** 40n, 'arc200', 420069, 'zun-mainnet'),
  itemWith(2n ** 255n, 'arc200', 420069, 'zun-mainnet'),
];

async function formatAmounts(moved = items) {
  const { readTokenLabels } = await import('./tokenLabels');
  const { formatWithSymbol } = await import('./formatWithSymbol');
  const labels = await readTokenLabels(moved);
  return moved.map(({ amount, networkId }) => formatWithSymbol(amount!, labels, networkId));
}

test('amounts have all digits, and are in base units if the decimals are unknown', async () => {
  // Without `times`, this fault lasts until it is deleted below, whereas the next one is used up
  // by a single request.
  await injectFault({ path: '/lodan/*', kind: 'status', status: 400 });
  await injectFault({ path: '*/assets/31566704', kind: 'status', status: 404, times: 1 });
  expect(await formatAmounts()).toEqual([
    '1.500000 ALGO',
    '2,500,000 base units of asset 31566704',
    '1.0000000000000000001 XIX',
    '1 base units of token 420069',
    `10,${'000,'.repeat(12)}000 base units of token 420069`,
    'Any amount of token 420069',
  ]);

  // The same items are read again, so a failed lookup must not be remembered. With 8 decimals,
  // 10^40 base units now become 10^32 UNIT.
  await fetch(`${globalThis.ZUN_DEVNET}/control/faults`, { method: 'DELETE' });
  expect(await formatAmounts()).toEqual([
    '1.500000 ALGO',
    '2.50 USDC',
    '1.0000000000000000001 XIX',
    '0.00000001 UNIT',
    `100,${'000,'.repeat(9)}000 UNIT`,
    'Any amount of UNIT',
  ]);
});

test('a dApp can’t hide a token by adding a transaction of an account without coins', async () => {
  const own = { ...itemWith(1n, 'arc200', 420069, 'zun-mainnet'), isOwn: true };
  const others = { ...own, isOwn: false, from: person('nobody').address };
  // The other account's item stands both before and after the own one, so the label can't depend
  // on which comes first.
  expect(new Set(await formatAmounts([others, own, others]))).toEqual(new Set(['0.00000001 UNIT']));
});

test('a token with the symbol of a well-known one is shown with its id', async () => {
  const { zun, algorand } = running.devnet.world.chains;
  const common = { name: 'USD Coin', decimals: 0 };
  const asset = createAsset(algorand, { ...common, unitName: 'USDC', total: 10n });
  const token = createToken(zun, { ...common, symbol: 'USDC' });
  const moved = [
    itemWith(5n, 'asa', asset, 'algorand-mainnet'),
    itemWith(5n, 'arc200', token, 'zun-mainnet'),
  ];
  // Asset 31566704 is shown above as plain USDC, without an id.
  expect(await formatAmounts(moved)).toEqual([`5 USDC #${asset}`, `5 USDC #${token}`]);
});

test('a symbol can’t make an amount look larger', async () => {
  const { algorand } = running.devnet.world.chains;
  const total = { total: 10n, decimals: 0 };
  const asset = createAsset(algorand, { ...total, name: 'Cool', unitName: '000 COOL' });
  const moved = [itemWith(5n, 'asa', asset, 'algorand-mainnet')];
  // Without the quotes, this would read as 5 000 COOL, a thousand times the amount.
  expect(await formatAmounts(moved)).toEqual(['5 “000 COOL”']);
});
