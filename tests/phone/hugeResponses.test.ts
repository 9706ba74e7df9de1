import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

/** The phones' own, which only knows a response's length when it has downloaded it to the end. */
jest.mock('@/platform/http/readBody', () => jest.requireActual('@/platform/http/readBody.ts'));

const { running, injectFault } = networkOnDevnet();
const { address } = person('alice');
const nfts = async () => (await import('@/services/nft/NFTService')).NFTService;
const notes = () => import('@/services/messaging/indexerNotes');

test.each<[string, () => Promise<object>]>([
  ["an account's NFTs", async () => (await nfts()).fetchUserNFTs(address)],
  ['a collection', async () => (await nfts()).fetchTokensByCollection(40400001)],
  ['the collections', async () => (await nfts()).fetchCollections()],
  [
    'a history',
    () => running.NetworkService.getInstance('zun-mainnet').getAllTransactionHistory(address),
  ],
  ['messages', async () => (await notes()).searchNotes({ address, prefix: 'zun', limit: 9 })],
])('%s: loads although strangers have sent more than a phone can download', async (_, read) => {
  await injectFault({ kind: 'endless', path: '*indexer/*', times: 1 });
  await expect(read()).resolves.toBeDefined();
});

test('an NFT with endless metadata is not downloaded until the time is over', async () => {
  await injectFault({ kind: 'endless', path: '*nft-indexer/*' });
  await expect((await nfts()).fetchUserNFTs(address)).rejects.toThrow('The answer is too long');
});
