import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from './MultiAccountWalletService';

const addresses = Array.from({ length: 5 }, () => Accounts.generateWallet().account.address);
let stores: CrashingStores;

beforeEach(() => {
  stores = crashingStores();
});
afterEach(() => jest.restoreAllMocks());

const watch = (i: number) => Accounts.addWatchAccount({ address: addresses[i]! });
const activeId = async () => (await Accounts.getCurrentWallet())?.activeAccountId;

test('when the active account is deleted, the first one becomes active', async () => {
  const [a, b, c] = [await watch(0), await watch(1), await watch(2)];
  expect(await activeId()).toBe(a.id);
  await Accounts.setActiveAccount(b.id);
  await Accounts.deleteAccount(c.id);
  expect(await activeId()).toBe(b.id);
  await Accounts.deleteAccount(b.id);
  expect(await activeId()).toBe(a.id);
});

test('the account added after the last one was deleted becomes active', async () => {
  await Accounts.deleteAccount((await watch(0)).id);
  expect(await Accounts.getAllAccounts()).toEqual([]);
  const { id } = await watch(1);
  expect(await activeId()).toBe(id);
});

test('labels are trimmed, and blank ones removed', async () => {
  const { id } = await watch(0);
  expect(await Accounts.updateAccountLabel(id, '  Savings ')).toMatchObject({ label: 'Savings' });
  await Accounts.updateAccountLabel(id, '   ');
  expect(await Accounts.getAccount(id)).not.toHaveProperty('label');
  await expect(Accounts.updateAccountLabel('x', 'y')).rejects.toThrow('Account not found: x');
});

test('concurrent changes lose no data', async () => {
  const first = await watch(0);
  const { mnemonic, account } = Accounts.generateWallet();
  const changes: (() => Promise<unknown>)[] = [
    () => watch(1),
    () => Accounts.importStandardAccount({ mnemonic }),
    () => Accounts.updateAccountLabel(first.id, 'Renamed'),
    () => Accounts.updateSettings({ currency: 'EUR' }),
    () =>
      Accounts.updateAccountMetadata(first.id, async (current) => {
        await new Promise((resolve) => setTimeout(resolve, 5));
        return { ...current, avatarUrl: 'https://pictures.test/1' };
      }),
  ];
  const checks = [
    async () => expect(await Accounts.findAccountByAddress(addresses[1]!)).not.toBeNull(),
    async () => expect(await Accounts.findAccountByAddress(account.address)).not.toBeNull(),
    async () => expect(await Accounts.getAccount(first.id)).toMatchObject({ label: 'Renamed' }),
    async () => expect((await Accounts.getCurrentWallet())?.settings.currency).toBe('EUR'),
    async () => expect(await Accounts.getAccount(first.id)).toHaveProperty('avatarUrl'),
  ];
  const contents = [...stores.wallet];
  for (let i = 0; i < changes.length; i += 1) {
    for (let j = 0; j < changes.length; j += 1) {
      if (i === j) continue;
      stores.wallet.clear();
      contents.forEach(([key, value]) => stores.wallet.set(key, value));
      await Promise.all([changes[i]!(), changes[j]!()]);
      await checks[i]!();
      await checks[j]!();
    }
  }
});

test('two concurrent imports of the same address add one account', async () => {
  const results = await Promise.allSettled([watch(0), watch(0)]);
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(await Accounts.getAccountCount()).toBe(1);
});
