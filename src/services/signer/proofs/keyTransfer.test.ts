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
import { checkConfirmation, confirmKey, receiveKey } from './keyTransfer';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';

const PIN = '482915';
const [alice, bob] = [person('alice'), person('bob')];
const code = generateArc0300AccountExportUri({ privateKeyBytes: alice.secretKey, name: 'Savings' });
const restart = AccountSecureStorage.clearPrivateKeyCache;
let stores: CrashingStores;

/** From here on the app runs on another phone, which is empty but for its PIN. */
async function takeNewPhone() {
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
}
const takeOver = async (text = code) => confirmKey((await receiveKey(text)).address, PIN);
const canSign = () =>
  confirmKey(alice.address, PIN)
    .then((text) => checkConfirmation(text, alice.address))
    .then(
      () => true,
      () => false,
    );

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  await takeNewPhone();
});
afterEach(() => jest.restoreAllMocks());

test('the confirmation is the payment that wallets of every version expect', async () => {
  const response = JSON.parse(await takeOver());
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

test('neither an old payment of the account nor the confirmation of another passes', async () => {
  const old = makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: alice.address,
    amount: 0,
    suggestedParams: { fee: 0, minFee: 1000, firstValid: 1, lastValid: 1000 },
  }).signTxn(alice.secretKey);
  const wrapped = JSON.stringify(RemoteSignerService.createSuccessResponse('verify-1', [old]));
  expect(() => checkConfirmation(wrapped, alice.address)).toThrow(
    'not the verification transaction',
  );
  const ofAlice = await takeOver();
  expect(() => checkConfirmation(ofAlice, bob.address)).toThrow('does not match expected signer');
});

test.each([
  ['{"v":1,"t":"pair"}', 'Expected an ARC-300 account import URI'],
  [`avm://account/import?address=${alice.address}`, 'does not contain a private key'],
  ['avm://account/import?privatekey=', 'No private key found'],
  ['avm://account/import?privatekey=AAAA', 'key length: 3 bytes'],
  [`avm://account/import?privatekey=${'A'.repeat(86)}`, 'halves do not belong together'],
])('the signer stores nothing of %s', async (text, refusal) => {
  await expect(receiveKey(text)).rejects.toThrow(refusal);
  expect(await Accounts.getAllAccounts()).toEqual([]);
});

describe('a signer that knows the address', () => {
  test('takes its key when it only watches it', async () => {
    await Accounts.addWatchAccount({ address: alice.address });
    checkConfirmation(await takeOver(), alice.address);
    expect(await canSign()).toBe(true);
  });

  test('confirms again, and stores the key again when it has lost it', async () => {
    await takeOver();
    checkConfirmation(await takeOver(), alice.address);
    await AccountSecureStorage.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
    await takeOver();
    expect(await canSign()).toBe(true);
    expect(await Accounts.getAllAccounts()).toMatchObject([{ label: 'Savings' }]);
  });

  test('confirms no stored key that no longer opens, though it has just used it, and replaces it', async () => {
    await takeOver();
    const key = secretKeyOf((await Accounts.getAllAccounts())[0]!.id);
    const record = JSON.parse(stores.secure.get(key)!);
    stores.secure.set(key, JSON.stringify({ ...record, encryptedPrivateKey: 'damaged' }));
    await expect(confirmKey(alice.address, PIN)).rejects.toThrow('Failed to decrypt private key');
    checkConfirmation(await takeOver(), alice.address);
  });
});

describe('whatever write a phone ends at or fails, one of the two can sign', () => {
  test.each([false, true])(
    'the signer confirms only what it keeps (has accounts: %s)',
    async (hasAccounts) => {
      if (hasAccounts) await Accounts.importStandardAccount({ mnemonic: bob.mnemonic });
      await stores.interruptEachWrite(
        takeOver,
        async ({ error }) => {
          // Without a confirmation the wallet keeps its key, and shows its code again
          if (error) await takeOver();
          expect(await canSign()).toBe(true);
        },
        { restart },
      );
    },
  );

  test('the wallet has the key for as long as it says so, and not longer', async () => {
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
