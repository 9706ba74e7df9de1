import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { coinText } from './coinText';
import { describeFound } from './foundText';

const found = (zun: number, algorand: number, errors?: []) =>
  describeFound({
    totalFound: zun + algorand,
    zunAccounts: Array(zun),
    algorandAccounts: Array(algorand),
    errors,
    authAccounts: [],
    ledgerAddresses: [],
    searchedNetworks: [],
  })[1];

test('describes how many accounts were found on each network, and whether the search was complete', () => {
  expect(found(3, 1)).toBe(
    'Found 4 rekeyed accounts:\n• 3 on Zun Network\n• 1 on Algorand Network',
  );
  expect(found(0, 1)).toBe('Found 1 rekeyed account on Algorand Network');
  expect(found(2, 0, [])).toBe(
    'Found 2 rekeyed accounts on Zun Network\n\nSome networks could not be searched completely.',
  );
  expect(found(0, 0)).toMatch(/^No accounts were found/);
});

test.each([
  [0n, 3, '< 0.001 ALGO'],
  [999n, 6, '< 0.001 ALGO'],
  [1_234_567n, 3, '1.235 ALGO'],
  [1_234_567n, 6, '1.234567 ALGO'],
])('%d base units with %d decimals are %s', (balance, decimals, text) => {
  const account = { balance, networkId: 'algorand-mainnet' } as DiscoveredAuthAccount;
  expect(coinText(account, decimals)).toBe(text);
});
