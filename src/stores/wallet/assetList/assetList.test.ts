/*
 * Tests that the settings of the asset list are read from storage, survive a restart and can be
 * reset. The first test writes raw text into the app's storage and initializes the store from it;
 * the second goes through the store's own actions.
 */
import { restartStores, createWatchWallet } from '~/tests/support/walletFixture';
import { useWalletStore } from '@/stores/walletStore';

const wallet = () => useWalletStore.getState();
afterEach(() => jest.restoreAllMocks());

const defaults = {
  assetSortBy: 'value',
  assetSortOrder: 'desc',
  assetFilterBalanceThreshold: null,
  assetFilterValueThreshold: null,
  assetNativeTokensFirst: true,
  assetNetworkFilter: 'all',
};

// Each row gives a title, the stored texts and the expected state. Damaged texts lead to the
// defaults. Among the valid ones, `0` must stay a threshold and not become null, `1.5 USD` reads
// as 1.5 and `no` as false.
test.each([
  ['nothing', {}, defaults],
  [
    'damaged values',
    {
      'sort-by': 'size',
      'sort-order': '',
      'filter-balance-threshold': 'x',
      'network-filter': 'mars',
    },
    defaults,
  ],
  [
    'valid values',
    {
      'sort-by': 'name',
      'sort-order': 'asc',
      'filter-balance-threshold': '0',
      'filter-value-threshold': '1.5 USD',
      'native-tokens-first': 'no',
      'network-filter': 'algorand',
    },
    {
      assetSortBy: 'name',
      assetSortOrder: 'asc',
      assetFilterBalanceThreshold: 0,
      assetFilterValueThreshold: 1.5,
      assetNativeTokensFirst: false,
      assetNetworkFilter: 'algorand',
    },
  ],
])('loads the settings with %s stored', async (_, stored, expected) => {
  const { stores } = await createWatchWallet(0);
  // Writes past the store's actions, since these wouldn't produce damaged values.
  for (const [name, text] of Object.entries(stored)) stores.app.set(`@wallet-asset-${name}`, text);
  await wallet().initialize();
  expect(wallet()).toMatchObject(expected);
});

test('settings survive a restart, and a reset restores the defaults', async () => {
  const { stores } = await createWatchWallet(0);
  await wallet().setAssetSortBy('name');
  // Zero must come back as 0 after the restart, not as the default null.
  await wallet().setAssetFilterValueThreshold(0);
  await wallet().setAssetFilterBalanceThreshold(5);
  // Null has to remove the stored 5; otherwise the threshold would return after the restart.
  await wallet().setAssetFilterBalanceThreshold(null);
  await wallet().setAssetNativeTokensFirst(false);

  restartStores();
  await wallet().initialize();
  expect(wallet()).toMatchObject({
    ...defaults,
    assetSortBy: 'name',
    assetFilterValueThreshold: 0,
    assetNativeTokensFirst: false,
  });

  await wallet().resetAssetFilterSettings();
  expect(wallet()).toMatchObject(defaults);
  // The reset must leave no entries behind, not even ones that hold default values.
  expect([...stores.app.keys()]).toEqual([]);
});
