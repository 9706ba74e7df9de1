/*
 * Tests the loading of names, avatars and token metadata through the real store, with only the
 * network services mocked. The first test follows one avatar through lookups, an unreachable
 * service and restarts, comparing the store with the stored record at each stage. Its steps build
 * on each other, so their order matters. The second test counts the requests made by overlapping
 * loads.
 */
import { createWatchWallet, restartStores } from '~/tests/support/walletFixture';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { IlumoService } from '@/services/network/names/ilumo';
import { LodanApiService } from '@/services/network/api/lodan';
import type { NameInfo } from '@/services/network/types';
import { useWalletStore } from '@/stores/walletStore';

const wallet = () => useWalletStore.getState();
// The spies sit on prototypes, so without this they would carry over into the next test.
afterEach(() => jest.restoreAllMocks());

/** Makes the name service return this name for every address. */
function mockName(name: Partial<NameInfo> | null) {
  // Null gives each address a null entry. An object is laid over the default name, so `{ avatar:
  // undefined }` means a name without an avatar.
  return jest
    .spyOn(IlumoService.prototype, 'getNames')
    .mockImplementation(
      async (addresses) =>
        new Map(
          addresses.map((address) => [address, name && { name: 'ann.zun', address, ...name }]),
        ),
    );
}

test("the avatar of a name is stored with its account until the name's avatar or the name is removed", async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  const { id } = account!;
  // The avatar in the store and the one in the service's record; the two must agree.
  const picture = async () => [
    wallet().wallet!.accounts[0]!.avatarUrl,
    (await MultiAccountWalletService.getAccount(id)).avatarUrl,
  ];
  // A name held in the store makes `loadIlumoName` return early, so later lookups need a fresh
  // store.
  const restart = () => {
    restartStores();
    return wallet().initialize();
  };

  mockName({ avatar: 'https://pictures.test/ann' });
  await wallet().loadIlumoName(id);
  expect(await picture()).toEqual(['https://pictures.test/ann', 'https://pictures.test/ann']);

  const confirm = jest.spyOn(IlumoService.prototype, 'findName');
  // The lookup below finds no name, but the confirming `findName` fails, so the avatar has to
  // stay.
  confirm.mockRejectedValue(new Error('offline'));
  await restart();
  mockName(null);
  await wallet().loadIlumoName(id);
  expect(await picture()).toEqual(['https://pictures.test/ann', 'https://pictures.test/ann']);
  // Now `findName` confirms that there is no name, and both copies lose the avatar. No restart is
  // needed, as a null name doesn't prevent another load.
  confirm.mockResolvedValue(null);
  await wallet().loadIlumoName(id);
  expect(await picture()).toEqual([undefined, undefined]);

  mockName({ avatar: 'https://pictures.test/ann' });
  await wallet().loadIlumoName(id);
  await restart();
  // The name still exists but has lost its avatar, which removes the stored one without asking
  // `findName`.
  const getNames = mockName({ avatar: undefined });
  await wallet().loadIlumoName(id);
  expect(await picture()).toEqual([undefined, undefined]);
  // Forgets the earlier calls, so the last check covers only the load after this, which finds the
  // name already held.
  getNames.mockClear();
  await wallet().loadIlumoName(id);
  expect(getNames).not.toHaveBeenCalled();
});

test('the metadata of a token is requested once, also if loads overlap', async () => {
  await createWatchWallet(0);
  const token = (contractId: number) => ({ contractId, name: 'T', symbol: 'T', decimals: 2 });
  const getMetadata = jest
    .spyOn(LodanApiService.prototype, 'getArc200TokensMetadata')
    .mockImplementation(async (ids) => ({ tokens: ids.map(token) as never }));

  // The second load starts while token 2 is still being requested, so it may ask only for 3.
  await Promise.all([wallet().loadTokenMetadata([1, 2]), wallet().loadTokenMetadata([2, 3])]);
  await wallet().loadTokenMetadata([1, 3]);

  // Each call has one argument, a list of ids. The later load of 1 and 3 adds no third call.
  expect(getMetadata.mock.calls).toEqual([[[1, 2]], [[3]]]);
  expect(wallet().getTokenMetadata(3)).toMatchObject({ contractId: 3 });
  expect(wallet().pendingTokenRequests.size).toBe(0);
});
