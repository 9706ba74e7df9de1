import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { MultiAccountWalletService as Accounts } from './MultiAccountWalletService';
import { hasOwnKey } from '@/services/model/ownAccount';
import { RekeyManager } from './rekeyManager';
import { AccountType } from '@/services/model/types';
import { type Removed, onAccountRemoved } from '@/services/reset/cleanups';

const PIN = '482915';
const generated = Array.from({ length: 3 }, () => Accounts.generateWallet());
const [first, second, watched] = generated.map(({ account }) => account.address) as [
  string,
  string,
  string,
];
const newcomer = Accounts.generateWallet();

let stores: CrashingStores;

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  AccountSecureStorage.clearPrivateKeyCache();
  await AccountSecureStorage.storePin(PIN);
});
afterEach(() => jest.restoreAllMocks());

/** Two accounts with a key, of which the first one is active, and a watch account. */
async function fillWallet() {
  await Accounts.importStandardAccount({ mnemonic: generated[0]!.mnemonic });
  await Accounts.importStandardAccount({ mnemonic: generated[1]!.mnemonic });
  await Accounts.addWatchAccount({ address: watched });
}

const idOf = async (address: string) => (await Accounts.findAccountByAddress(address))!.id;

async function summary() {
  const wallet = await Accounts.getCurrentWallet();
  return (
    wallet && {
      accounts: wallet.accounts.map(({ address, type, label }) => ({ address, type, label })),
      active: wallet.accounts.find(({ id }) => id === wallet.activeAccountId)?.address,
      settings: wallet.settings,
    }
  );
}

/** Checks that the key of every account can be decrypted, and that no keys of deleted accounts are stored. */
async function expectUsableKeys() {
  const accounts = await Accounts.getAllAccounts();
  const ids = accounts.map(({ id }) => id);
  if (ids.length > 0)
    expect(ids).toEqual(expect.arrayContaining(await AccountSecureStorage.getAllAccountIds()));
  for (const account of accounts) {
    if (!hasOwnKey(account)) continue;
    const phrase = await SecureKeyManager.getMnemonic(account.address, PIN);
    expect(Accounts.importFromMnemonic(phrase).address).toBe(account.address);
  }
}

/** Returns the wallet after `operation` if nothing interrupts it, and restores the stores. */
async function dryRun(operation: () => Promise<unknown>) {
  const maps = [stores.secure, stores.wallet, stores.app];
  const copies = maps.map((map) => [...map]);
  await operation();
  const outcome = await summary();
  maps.forEach((map, i) => {
    map.clear();
    copies[i]!.forEach(([key, value]) => map.set(key, value));
  });
  AccountSecureStorage.clearPrivateKeyCache();
  return outcome;
}

async function expectAllOrNothing(
  operation: () => Promise<unknown>,
  checkMore = async () => undefined as void,
) {
  const after = await dryRun(operation);
  const before = await dryRun(async () => undefined);
  await stores.interruptEachWrite(
    operation,
    async ({ kind, error }) => {
      // If the operation reports a failure, nothing may have changed
      const possible = kind === 'fail' && error ? [before] : [before, after];
      expect(possible).toContainEqual(await summary());
      await expectUsableKeys();
      await checkMore();
    },
    { restart: AccountSecureStorage.clearPrivateKeyCache },
  );
  expect(await summary()).toEqual(after);
}

const rekeyTo = (authAddress: string | undefined) => async () =>
  Accounts.updateAccountMetadata(await idOf(first), (account, wallet) =>
    RekeyManager.getInstance().updateAccountWithRekeyInfo(
      account,
      { isRekeyed: authAddress !== undefined, authAddress },
      wallet,
    ),
  );

describe('if any write is interrupted or fails, the wallet is in the old or the new state, with all keys', () => {
  test('the first account', () =>
    expectAllOrNothing(() => Accounts.importStandardAccount({ mnemonic: newcomer.mnemonic })));

  test.each<[string, () => Promise<unknown>]>([
    ['import', () => Accounts.importStandardAccount({ mnemonic: newcomer.mnemonic, label: 'New' })],
    [
      'upgrade of a watch account',
      () => Accounts.importStandardAccount({ mnemonic: generated[2]!.mnemonic }),
    ],
    [
      'watch account that becomes a signer account',
      () =>
        Accounts.addRemoteSignerAccount({
          address: watched,
          publicKey: '',
          signerDeviceId: 'signer',
          signerDeviceName: 'Signer',
        }),
    ],
    ['watch account', () => Accounts.addWatchAccount({ address: newcomer.account.address })],
    [
      'signer account',
      () =>
        Accounts.addRemoteSignerAccount({
          address: newcomer.account.address,
          publicKey: '',
          signerDeviceId: 'signer',
          signerDeviceName: 'Signer',
        }),
    ],
    ['new name', async () => Accounts.updateAccountLabel(await idOf(second), 'Savings')],
    ['new active account', async () => Accounts.setActiveAccount(await idOf(second))],
    ['settings', () => Accounts.updateSettings({ numberLocale: 'de-DE' })],
    ['rekey', rekeyTo(second)],
    ['reset', () => Accounts.clearAllWallets()],
  ])('%s', async (_, operation) => {
    await fillWallet();
    await expectAllOrNothing(operation);
  });

  test('end of a rekey', async () => {
    await fillWallet();
    await rekeyTo(second)();
    await expectAllOrNothing(rekeyTo(undefined));
  });

  test.each<[string, (accountId: string) => Promise<unknown>]>([
    ['deletion', (id) => Accounts.deleteAccount(id)],
    ['move to a signer phone', (id) => Accounts.convertStandardToRemoteSigner(id, 'signer')],
  ])('%s, which deletes the key', async (_, operation) => {
    await fillWallet();
    const id = await idOf(first);
    await expectAllOrNothing(
      () => operation(id),
      async () => {
        const hasKey = (await AccountSecureStorage.readSecret(id)) !== null;
        const account = (await Accounts.getAllAccounts()).find((candidate) => candidate.id === id);
        expect(hasKey).toBe(account?.type === AccountType.STANDARD);
      },
    );
  });
});

test.each<[string, (accountId: string) => Promise<unknown>, Removed]>([
  ['deleted', (id) => Accounts.deleteAccount(id), 'account'],
  ['moved to a signer phone', (id) => Accounts.convertStandardToRemoteSigner(id, 'signer'), 'key'],
])(
  'when an account is %s, its cached key is wiped and listeners are called',
  async (_, remove, removed) => {
    await fillWallet();
    const calls: unknown[] = [];
    const unsubscribe = [
      onAccountRemoved(() => Promise.reject(new Error('offline'))),
      onAccountRemoved((account, what) => void calls.push([account.address, what])),
    ];
    const id = await idOf(first);
    await AccountSecureStorage.getPrivateKey(id, PIN);
    await Accounts.updateAccountLabel(id, 'Renamed');
    await remove(id);
    unsubscribe.forEach((stop) => stop());
    await expect(AccountSecureStorage.getPrivateKey(id, PIN)).rejects.toThrow('Account not found');
    expect(calls).toEqual([[first, removed]]);
  },
);

test('a key that an account still needs is not deleted, even if it is marked for deletion', async () => {
  await fillWallet();
  await rekeyTo(second)();
  const wallet = (await Accounts.getCurrentWallet())!;
  const keysToDelete = wallet.accounts.map(({ id }) => id);
  stores.wallet.set('zun_wallet_metadata', JSON.stringify({ ...wallet, keysToDelete }));
  await expectUsableKeys();
});

test('an interrupted first import leaves no second copy of its key', async () => {
  const firstImport = () => Accounts.importStandardAccount({ mnemonic: newcomer.mnemonic });
  await stores.interruptEachWrite(firstImport, async () => {
    const { id } = (await Accounts.getAllAccounts())[0] ?? (await firstImport());
    await Accounts.deleteAccount(id);
    expect([...stores.secure.keys()].filter((key) => key.includes('secret'))).toEqual([]);
  });
});
