/*
 * Covers the dialog text after a search and the coin amounts shown for an account. The helpers
 * build a search result from two strings, one for each network.
 */
import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { coinText } from './coinText';
import { describeFound } from './foundText';

/**
 * Each character becomes an account with that character as its address, so 'ABC' gives three.
 */
const accounts = (addresses: string) =>
  Array.from(addresses, (address) => ({ address }) as DiscoveredAuthAccount);
/**
 * A letter in both strings is one account found twice: 'ABCD' and 'ABC' give a `totalFound` of 7
 * but four different addresses. Index 1 at the end picks the text and drops the title.
 */
const found = (zun: string, algorand: string, errors?: []) =>
  describeFound({
    totalFound: zun.length + algorand.length,
    zunAccounts: accounts(zun),
    algorandAccounts: accounts(algorand),
    errors,
    authAccounts: accounts(zun + algorand),
    ledgerAddresses: [],
    searchedNetworks: [],
  })[1];

test('describes how many accounts were found on each network, and whether the search was complete', () => {
  expect(found('ABC', 'D')).toBe(
    'Found 4 rekeyed accounts:\n• 3 on Zun Network\n• 1 on Algorand Network',
  );
  // The button below imports each account once
  expect(found('ABCD', 'ABC')).toMatch(/^Found 4 rekeyed accounts:/);
  expect(found('', 'A')).toBe('Found 1 rekeyed account on Algorand Network');
  // Even an empty list of errors adds the note, since `describeFound` tests whether `errors` is
  // present and not its length.
  expect(found('AB', '', [])).toBe(
    'Found 2 rekeyed accounts on Zun Network\n\nSome networks could not be searched completely.',
  );
  expect(found('', '')).toMatch(/^No accounts were found/);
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
