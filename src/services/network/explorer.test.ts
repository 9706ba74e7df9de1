import { endpoints } from '@/platform/environment';
import { getTransactionUrl } from './explorer';
import { NetworkId } from './networks';

test.each([
  [undefined, `${endpoints.zunExplorer}/transaction/ID`],
  [NetworkId.ZUN_MAINNET, `${endpoints.zunExplorer}/transaction/ID`],
  [NetworkId.ALGORAND_MAINNET, `${endpoints.algorandExplorer}/tx/ID`],
])('a transaction on %s is at %s', (network, url) => {
  expect(getTransactionUrl('ID', network)).toBe(url);
});
