import {
  base64ToBytes,
  decodeSignedTransaction,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';

import { person } from '~/devnet/people';
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { secretKeyOf } from '@/services/keyStore/records/accountStore';
import { exportKey } from '@/services/secure/keyExport';
import { generateArc0300AccountExportUri } from '@/utils/uris/arc0300';
import { checkKeyConfirmation, createKeyConfirmation, importTransferredKey } from './keyTransfer';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';

const PIN = '482915';
const [alice, bob] = [person('alice'), person('bob')];
const code = generateArc0300AccountExportUri({ privateKeyBytes: alice.secretKey, name: 'Savings' });
const restart = AccountSecureStorage.clearPrivateKeyCache;
let stores: CrashingStores;

/** Replaces the stores by those of a new phone, which has only a PIN. */
async function switchToNewPhone() {
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
}
const transferKey = async (text = code) =>
  createKeyConfirmation((await importTransferredKey(text)).address, PIN);
const canSign = () =>
  createKeyConfirmation(alice.address, PIN)
    .then((text) => checkKeyConfirmation(text, alice.address))
    .then(
      () => true,
      () => false,
    );

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  await switchToNewPhone();
});
afterEach(() => jest.restoreAllMocks());

test('the confirmation has the format that all app versions expect', async () => {
  const response = JSON.parse(await transferKey());
  expect(response).toMatchObject({ v: 1, t: 'res', id: expect.stringMatching(/^verify-\d+$/) });
  const { txn } = decodeSignedTransaction(base64ToBytes(response.sigs[0].b));
  expect(txn).toMatchObject({
    fee: 1000n,
    firstValid: 1n,
    lastValid: 1000n,
    genesisID: 'zun-mainnet',
    payment: { amount: 0n, receiver: txn.sender },
  });
  expect(Buffer.from(txn.note).toString()).toBe('Airgap signer verification - DO NOT SUBMIT');
  expect(Buffer.from(txn.genesisHash!).toString()).toBe('zun-wallet/key-transfer/proof/v1');
});

test('an old payment and the confirmation of another account are rejected', async () => {
  const old = makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: alice.address,
    amount: 0,
    suggestedParams: { fee: 0, minFee: 1000, firstValid: 1, lastValid: 1000 },
  }).signTxn(alice.secretKey);
  const wrapped = JSON.stringify(RemoteSignerService.createSuccessResponse('verify-1', [old]));
  expect(() => checkKeyConfirmation(wrapped, alice.address)).toThrow(
    'not the verification transaction',
  );
  const ofAlice = await transferKey();
  expect(() => checkKeyConfirmation(ofAlice, bob.address)).toThrow(
    'does not match expected signer',
  );
});

test('a scanned key cannot take the name of another account', async () => {
  await Accounts.importStandardAccount({ mnemonic: bob.mnemonic, label: 'Sav\u0456ngs' });
  expect(await importTransferredKey(code)).toMatchObject({
    label: `Savings (${alice.address.slice(0, 4)})`,
  });
});

test.each([
  ['{"v":1,"t":"pair"}', 'import the recovery phrase of each account'],
  ['{"v":1}', 'Expected an ARC-300 account import URI'],
  [`avm://account/import?address=${alice.address}`, 'does not contain a private key'],
  ['avm://account/import?privatekey=', 'No private key found'],
  ['avm://account/import?privatekey=AAAA', 'key length: 3 bytes'],
  [`avm://account/import?privatekey=${'A'.repeat(86)}`, 'halves do not belong together'],
])('the signer rejects %s and stores nothing', async (text, message) => {
  await expect(importTransferredKey(text)).rejects.toThrow(message);
  expect(await Accounts.getAllAccounts()).toEqual([]);
});

describe('a signer that already has the account', () => {
  test('adds the key to a watch account', async () => {
    await Accounts.addWatchAccount({ address: alice.address });
    checkKeyConfirmation(await transferKey(), alice.address);
    expect(await canSign()).toBe(true);
  });

  test('confirms the key again, or stores it again if it is missing', async () => {
    await transferKey();
    checkKeyConfirmation(await transferKey(), alice.address);
    await AccountSecureStorage.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
    await expect(createKeyConfirmation(alice.address, PIN)).rejects.toThrow(
      'The key of Savings is missing on this phone. Import',
    );
    await transferKey();
    expect(await canSign()).toBe(true);
    expect(await Accounts.getAllAccounts()).toMatchObject([{ label: 'Savings' }]);
  });

  test('does not confirm a damaged key, even if it was cached, and replaces it', async () => {
    await transferKey();
    const key = secretKeyOf((await Accounts.getAllAccounts())[0]!.id);
    const record = JSON.parse(stores.secure.get(key)!);
    stores.secure.set(key, JSON.stringify({ ...record, encryptedPrivateKey: 'damaged' }));
    await expect(createKeyConfirmation(alice.address, PIN)).rejects.toThrow(
      'Failed to decrypt private key',
    );
    checkKeyConfirmation(await transferKey(), alice.address);
  });
});

describe('if any write is interrupted or fails, at least one of the two phones can sign', () => {
  test.each([false, true])(
    'the signer confirms only keys that it has stored (has accounts: %s)',
    async (hasAccounts) => {
      if (hasAccounts) await Accounts.importStandardAccount({ mnemonic: bob.mnemonic });
      await stores.interruptEachWrite(
        transferKey,
        async ({ error }) => {
          // Without a confirmation, the wallet keeps its key and shows the QR code again
          if (error) await transferKey();
          expect(await canSign()).toBe(true);
        },
        { restart },
      );
    },
  );

  test('the wallet has the key as long as the account is a standard account', async () => {
    const account = await Accounts.importStandardAccount({
      mnemonic: alice.mnemonic,
      label: 'Savings',
    });
    expect(await exportKey(account, PIN)).toBe(code);
    await stores.interruptEachWrite(
      () => Accounts.convertStandardToRemoteSigner(account.id, 'airgap-1'),
      async () => {
        const { type } = (await Accounts.findAccountByAddress(alice.address))!;
        expect(await canSign()).toBe(type === 'standard');
        expect(stores.secure.has(secretKeyOf(account.id))).toBe(type === 'standard');
      },
      { restart },
    );
    await expect(exportKey(account, PIN)).rejects.toThrow('Account not found');
  });
});
