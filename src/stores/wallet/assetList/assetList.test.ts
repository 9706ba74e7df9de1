import { restartStores, createWatchWallet } from '~/tests/support/walletFixture';
import { useWalletStore } from '@/stores/walletStore';

const wallet = () => useWalletStore.getState();
afterEach(() => jest.restoreAllMocks());

const usual = {
  assetSortBy: 'value',
  assetSortOrder: 'desc',
  assetFilterBalanceThreshold: null,
  assetFilterValueThreshold: null,
  assetNativeTokensFirst: true,
  assetNetworkFilter: 'all',
};

test.each([
  ['nothing', {}, usual],
  [
    'damaged values',
    {
      'sort-by': 'size',
      'sort-order': '',
      'filter-balance-threshold': 'x',
      'network-filter': 'mars',
    },
    usual,
  ],
  [
    'choices',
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
])('%s in the store', async (_, stored, expected) => {
  const { stores } = await createWatchWallet(0);
  for (const [name, text] of Object.entries(stored)) stores.app.set(`@wallet-asset-${name}`, text);
  await wallet().initialize();
  expect(wallet()).toMatchObject(expected);
});

test('choices outlive a restart, and a reset brings back the usual ones', async () => {
  const { stores } = await createWatchWallet(0);
  await wallet().setAssetSortBy('name');
  await wallet().setAssetFilterValueThreshold(0);
  await wallet().setAssetFilterBalanceThreshold(5);
  await wallet().setAssetFilterBalanceThreshold(null);
  await wallet().setAssetNativeTokensFirst(false);

  restartStores();
  await wallet().initialize();
  expect(wallet()).toMatchObject({
    ...usual,
    assetSortBy: 'name',
    assetFilterValueThreshold: 0,
    assetNativeTokensFirst: false,
  });

  await wallet().resetAssetFilterSettings();
  expect(wallet()).toMatchObject(usual);
  expect([...stores.app.keys()]).toEqual([]);
});
