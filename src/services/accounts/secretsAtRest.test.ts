import { mnemonicToSecretKey } from 'algosdk';
import { inspect } from 'node:util';

import { crashingStores } from '~/tests/support/crashingStores';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { MultiAccountWalletService as Accounts } from './MultiAccountWalletService';
import { RekeyManager } from './rekeyManager';

const PIN = '482915';

/** A phrase and its key in all encodings in which code could write them by mistake. */
function encodingsOf(phrase: string): string[] {
  const { sk } = mnemonicToSecretKey(phrase);
  const seed = Buffer.from(sk.slice(0, 32));
  const words = phrase.split(' ');
  return [
    ...Array.from({ length: 23 }, (_, i) => words.slice(i, i + 3).join(' ')),
    words.slice(0, 3).join('","'),
    Buffer.from(phrase).toString('base64').slice(0, -4),
    Buffer.from(phrase).toString('hex'),
    seed.toString('hex'),
    seed.toString('hex').toUpperCase(),
    seed.toString('base64').slice(0, -2),
    seed.toString('base64url').slice(0, -1),
    seed.join(','),
    seed.join(', '),
    JSON.stringify({ ...seed }).slice(1, -1),
    Buffer.from(seed.toString('hex')).toString('base64').slice(0, -4),
  ];
}

test('no key, recovery phrase or PIN is ever logged or written outside the secure store', async () => {
  const logged: string[] = [];
  for (const level of ['log', 'info', 'warn', 'error', 'debug'] as const) {
    jest.spyOn(console, level).mockImplementation((...args) => {
      logged.push(inspect(args, { depth: 10, maxArrayLength: null, maxStringLength: null }));
    });
  }
  const stores = crashingStores();
  const written: string[] = [];
  for (const store of [stores.wallet, stores.app]) {
    const set = store.set.bind(store);
    store.set = (key, value) => {
      written.push(key, value);
      return set(key, value);
    };
  }
  const [old, imported, byKey] = Array.from({ length: 3 }, () => Accounts.generateWallet());
  const secretKey = Buffer.from(mnemonicToSecretKey(byKey!.mnemonic).sk).toString('hex');

  const { address } = old!.account;
  const record = { id: 'a', type: 'standard', address, mnemonic: old!.mnemonic };
  stores.secure.set('zun_wallet_metadata', JSON.stringify({ accounts: [record] }));
  await AccountSecureStorage.storePin(PIN);
  const first = await Accounts.importStandardAccount({ mnemonic: imported!.mnemonic });
  const second = await Accounts.importStandardAccount({ privateKey: secretKey });
  const created = await Accounts.createStandardAccount({});

  // The results of imports contain recovery phrases, and callers may pass them back by mistake
  const rekey = { isRekeyed: true, authAddress: second.address };
  await Accounts.updateAccountMetadata(first.id, (_, wallet) =>
    RekeyManager.getInstance().updateAccountWithRekeyInfo(first, rekey, wallet),
  );
  await Accounts.updateAccountMetadata(second.id, () => second);
  await Accounts.storeWallet({
    ...(await Accounts.getCurrentWallet())!,
    accounts: [created, first],
  });

  await SecureKeyManager.getMnemonic(first.address, PIN);
  const wrongPhrase = imported!.mnemonic.replace(/\w+$/, 'zoo');
  await expect(Accounts.importStandardAccount({ mnemonic: wrongPhrase })).rejects.toThrow();
  await expect(Accounts.importStandardAccount({ privateKey: `${secretKey}00` })).rejects.toThrow();
  stores.makeUnreadable((key) => key.includes('secret'));
  await expect(SecureKeyManager.getMnemonic(first.address, PIN)).resolves.toBeDefined(); // cached
  AccountSecureStorage.clearPrivateKeyCache();
  await expect(SecureKeyManager.getMnemonic(first.address, PIN)).rejects.toThrow();
  stores.makeUnreadable(() => false);
  await Accounts.convertStandardToRemoteSigner(created.id, 'phone');
  await Accounts.deleteAccount(first.id);

  const everything = [...written, ...logged].join('\n');
  expect(everything).toContain(first.address);
  const secrets = [old!, imported!, byKey!, created].flatMap(({ mnemonic }) =>
    encodingsOf(mnemonic),
  );
  expect(secrets.filter((secret) => everything.includes(secret))).toEqual([]);
  expect(everything).not.toMatch(new RegExp(`(?<!\\d)${PIN}(?!\\d)`));
});
