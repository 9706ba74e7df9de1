import type { MultiNetworkBalance } from '@/services/network/types';
import { portfolioOf } from './portfolio';
import { accountAge, getKeyExpirationInfo } from './rounds';

const roundsOf = (days: number) => Math.ceil((days * 86_400) / 2.8);

test.each([
  [-2, '0 days'],
  [29, '29 days'],
  [30, '1 months'],
  [45, '1 months 15 days'],
  [365, '1 year'],
  [370, '1 year 5 days'],
  [395, '1 year 1 month'],
  [791, '2 years 2 months 1 days'],
])('an account of %s days: %s', (days, text) => {
  expect(accountAge(40_000_000, 40_000_000 + roundsOf(days))).toBe(text);
});

test('a voting key has time remaining only until its last round', () => {
  const linesAt = (round: number) =>
    getKeyExpirationInfo({ isOnline: true, round, voteLastValid: 500_000, readAt: 0 });
  expect(linesAt(500_000 - roundsOf(2.25))[2]).toBe('Time Remaining: 2 days, 6 hours');
  expect(linesAt(500_001)).toEqual(['Key Expires: Round 500000', expect.stringMatching(/^Expir/)]);
});

test('twins are one slice and are counted on each network; tiny values only count in the total', () => {
  const row = (symbol: string, usdValue: string, ...networks: string[]) => ({
    symbol,
    sourceBalances: networks.map((networkId) => ({
      networkId,
      balance: { assetId: 7, amount: 100n, decimals: 2, usdValue },
    })),
  });
  const portfolio = portfolioOf({
    assets: [
      row('TWIN', '1.5', 'zun-mainnet', 'algorand-mainnet'),
      row('ONE', '1', 'zun-mainnet'),
      row('DUST', '0.004', 'zun-mainnet'),
    ],
    sourceNetworks: ['zun-mainnet'],
    perNetworkAmounts: { 'zun-mainnet': 0n, 'algorand-mainnet': 0n },
    perNetworkPrices: {},
  } as unknown as MultiNetworkBalance);
  expect(portfolio.total).toBeCloseTo(4.004, 6);
  expect(portfolio.networks.map(({ assetCount }) => assetCount)).toEqual([3, 1]);
  expect(portfolio.slices.map(({ label }) => label)).toEqual(['TWIN (75.0%)', 'ONE (25.0%)']);
});
