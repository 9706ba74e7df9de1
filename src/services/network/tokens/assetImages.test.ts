/*
 * Checks how picture addresses become loadable URLs, and which one wins when there are several.
 * The gateways come from the environment, so the expected values follow its settings.
 */
import { endpoints } from '@/platform/environment';
import { normalizeAssetImageUrl, selectBestAssetImageUrl } from './assetImages';

const [GATEWAY, OTHER_GATEWAY] = endpoints.ipfsGateways;

test.each([
  ['ipfs://cid/a/1.png#arc3', `${GATEWAY}cid/a/1.png`],
  ['ipfs://ipfs/cid', `${GATEWAY}cid`],
  [' ipfs:////IPFS/cid?size=2 ', `${GATEWAY}cid?size=2`],
  [' https://a.example/1.png#top\n', 'https://a.example/1.png'],
  ['http://a.example/1.png', 'https://a.example/1.png'],
  [`${endpoints.website}/1.png`, `${endpoints.website}/1.png`],
  ['IPFS://cid', undefined],
  ['javascript:alert(1)', undefined],
  ['data:image/png;base64,AAAA', undefined],
  ['a.example/1.png', undefined],
  ['  ', undefined],
  [null, undefined],
  [5, undefined],
])('%j loads from %j', (value, url) => {
  expect(normalizeAssetImageUrl(value)).toBe(url);
});

const secure = 'https://a.example/1';
const plain = 'http://a.example/1';
const gateway = `${OTHER_GATEWAY}cid`;

test.each([
  [[gateway, secure], secure],
  [['ipfs://cid', plain], secure],
  [[gateway, plain], gateway],
  [[plain, gateway], secure],
  [['ipfs://first', 'ipfs://second'], `${GATEWAY}first`],
  [['', undefined, null, 'nothing'], undefined],
])('the best of %j is %j', (candidates, best) => {
  expect(selectBestAssetImageUrl(candidates)).toBe(best);
});
