import { crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { deleteDataWithAccounts } from '@/services/reset/deleteDataWithAccounts';
import { resetWallet } from '@/services/reset/resetWallet';
import { deleteOrphanedMessages, getStorageKeys } from './messageStorage';

type Stores = ReturnType<typeof crashingStores>;

function receiveMail({ app, secure }: Stores, owner: string): void {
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

test('messages go with their account, at the latest when the app starts again', async () => {
  const stores = crashingStores();
  const accounts = [];
  for (let i = 0; i < 3; i++) accounts.push(await Accounts.createStandardAccount({}));
  const [stays, goes, went] = accounts;
  for (const { address } of accounts) receiveMail(stores, address);

  await Accounts.deleteAccount(went!.id);
  await stores.interruptEachWrite(deleteOrphanedMessages, async () => {
    await deleteOrphanedMessages();
    expect(ownersIn(stores)).toEqual([stays!.address, goes!.address].sort());
  });

  const stop = deleteDataWithAccounts();
  await Accounts.deleteAccount(goes!.id);
  await deleteOrphanedMessages(); // which waits its turn
  stop();
  expect(ownersIn(stores)).toEqual([stays!.address]);
});

test('a wallet that is missing or damaged takes no messages along, and a reset does', async () => {
  const stores = crashingStores();
  const { address } = await Accounts.createStandardAccount({});
  receiveMail(stores, address);
  stores.wallet.delete('zun_wallet_metadata');
  await deleteOrphanedMessages();
  expect(ownersIn(stores)).toEqual([address]);

  const { address: watched } = Accounts.generateWallet().account; // nothing rebuilds such an account
  receiveMail(stores, watched);
  stores.wallet.set('zun_wallet_metadata', '{"cut');
  await deleteOrphanedMessages();
  expect(ownersIn(stores)).toEqual([address, watched].sort());

  await stores.interruptEachWrite(resetWallet, async () => {
    await resetWallet();
    expect(ownersIn(stores)).toEqual([]);
  });
});
