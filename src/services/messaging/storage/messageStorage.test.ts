import { crashingStores } from '~/tests/support/crashingStores';
import { generalStorage } from '@/platform/storage/generalStorage';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { deleteDataWithAccounts } from '@/services/reset/deleteDataWithAccounts';
import { resetWallet } from '@/services/reset/resetWallet';
import { deleteOrphanedMessages, getStorageKeys, hasMessages } from './messageStorage';

type Stores = ReturnType<typeof crashingStores>;

function storeMessages({ app, secure }: Stores, owner: string): void {
  const { textKey, ...keys } = getStorageKeys(owner);
  for (const key of Object.values(keys)) app.set(key, '{}');
  secure.set(textKey, 'key');
}

const ownersIn = ({ app, secure }: Stores) =>
  [...new Set([...app.keys(), ...secure.keys()].map((key) => /[A-Z2-7]{58}$/.exec(key)?.[0]))]
    .filter(Boolean)
    .sort();

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
});
afterEach(() => jest.restoreAllMocks());

test('messages are deleted with their account, or at the next start if the app was killed', async () => {
  const stores = crashingStores();
  const accounts = [];
  for (let i = 0; i < 3; i++) accounts.push(await Accounts.createStandardAccount({}));
  const [kept, deletedLater, deletedFirst] = accounts;
  for (const { address } of accounts) storeMessages(stores, address);

  await Accounts.deleteAccount(deletedFirst!.id);
  await stores.interruptEachWrite(deleteOrphanedMessages, async () => {
    await deleteOrphanedMessages();
    expect(ownersIn(stores)).toEqual([kept!.address, deletedLater!.address].sort());
  });

  const stop = deleteDataWithAccounts();
  await Accounts.deleteAccount(deletedLater!.id);
  await deleteOrphanedMessages(); // waits until the deletion is done, as both run in the same queue
  stop();
  expect(ownersIn(stores)).toEqual([kept!.address]);
});

test('messages are kept when the wallet record is missing or damaged, and deleted by a reset', async () => {
  const stores = crashingStores();
  const { address } = await Accounts.createStandardAccount({});
  storeMessages(stores, address);
  stores.wallet.delete('zun_wallet_metadata');
  await deleteOrphanedMessages();
  expect(ownersIn(stores)).toEqual([address]);

  const { address: watched } = Accounts.generateWallet().account; // an account that can't be rebuilt
  storeMessages(stores, watched);
  stores.wallet.set('zun_wallet_metadata', '{"cut');
  await deleteOrphanedMessages();
  expect(ownersIn(stores)).toEqual([address, watched].sort());

  await stores.interruptEachWrite(resetWallet, async () => {
    await resetWallet();
    expect(ownersIn(stores)).toEqual([]);
  });
});

test('an account counts as having messages if they can’t be read, so that its deletion warns of the loss', async () => {
  const stores = crashingStores();
  storeMessages(stores, 'A');
  expect(await hasMessages('A')).toBe(false); // '{}'
  jest.spyOn(generalStorage, 'getItem').mockRejectedValue(new Error('Row too big'));
  expect(await hasMessages('A')).toBe(true);
});
