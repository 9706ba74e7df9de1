import { ed25519 } from '@noble/curves/ed25519.js';
import {
  type Transaction,
  decodeSignedTransaction,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';

import { crashingStores } from '~/tests/support/crashingStores';
import { LedgerAccountError } from '@/services/model/errors';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from './SecureKeyManager';

const PIN = '482915';
const device: LedgerDeviceInfo = {
  id: 'device',
  name: 'Nano',
  type: 'ble',
  connected: true,
  lastSeen: '',
};
const people = Array.from({ length: 5 }, () => Accounts.generateWallet());
const [alice, bob, watched, ledger, stranger] = people.map(({ account }) => account.address) as [
  string,
  string,
  string,
  string,
  string,
];

/** Auth addresses by network and address. */
let rekeyed: Partial<Record<NetworkId, Record<string, string>>>;
let released: Uint8Array[];

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  crashingStores();
  AccountSecureStorage.clearPrivateKeyCache();
  rekeyed = {};
  released = [];
  jest.spyOn(NetworkService, 'getInstance').mockImplementation(
    (network = 'zun-mainnet') =>
      ({
        getCurrentNetworkId: () => network,
        getAccountRekeyInfo: async (address: string) => {
          const authAddress = rekeyed[network]?.[address];
          return { isRekeyed: authAddress !== undefined, authAddress };
        },
      }) as NetworkService,
  );
  const release = AccountSecureStorage.getPrivateKey;
  jest.spyOn(AccountSecureStorage, 'getPrivateKey').mockImplementation(async (...args) => {
    const key = await release.apply(AccountSecureStorage, args);
    released.push(key);
    return key;
  });
  jest.spyOn(ledgerTransportService, 'getConnectedDevice').mockReturnValue(device);
  jest
    .spyOn(ledgerAlgorandService, 'verifyApp')
    .mockResolvedValue({ name: 'Algorand', version: '2' });
  jest.spyOn(ledgerAlgorandService, 'signTransaction').mockResolvedValue({
    txID: '',
    signature: new Uint8Array(64),
    signedTransaction: Uint8Array.of(7),
  });

  await AccountSecureStorage.storePin(PIN);
  await Accounts.importStandardAccount({ mnemonic: people[0]!.mnemonic });
  await Accounts.importStandardAccount({ mnemonic: people[1]!.mnemonic });
  await Accounts.addWatchAccount({ address: watched });
  await Accounts.importLedgerAccount(
    { deviceId: 'device', derivationIndex: 3 },
    { address: ledger, publicKey: '', derivationPath: "m/44'/283'/3'/0/0", derivationIndex: 3 },
  );
});
afterEach(() => {
  // Every operation must wipe its copy of the key, even if it fails
  for (const key of released) expect(key).toEqual(new Uint8Array(64));
  jest.restoreAllMocks();
});

const payment = (sender: string) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender,
    receiver: stranger,
    amount: 1n,
    suggestedParams: {
      fee: 0n,
      minFee: 1000n,
      firstValid: 1n,
      lastValid: 2n,
      genesisHash: new Uint8Array(32),
    },
  });
const sign = (sender: string, network?: NetworkId, pin = PIN) =>
  SecureKeyManager.signTransaction(payment(sender), sender, pin, network);

function expectSignedBy(signed: Uint8Array, signer: string, transaction: Transaction) {
  const { sig, sgnr, txn } = decodeSignedTransaction(signed);
  expect(txn.txID()).toBe(transaction.txID());
  expect(sgnr?.toString()).toBe(signer === txn.sender.toString() ? undefined : signer);
  const { publicKey } = people.find(({ account }) => account.address === signer)!.account;
  expect(ed25519.verify(sig!, txn.bytesToSign(), publicKey)).toBe(true);
}

/** Updates the account record as the wallet store does after it has loaded an account's balance. */
async function loadRekeyState(address: string, network: NetworkId) {
  const { id } = (await Accounts.findAccountByAddress(address))!;
  const info = await NetworkService.getInstance(network).getAccountRekeyInfo(address);
  await Accounts.updateAccountMetadata(id, (account, wallet) =>
    RekeyManager.getInstance().updateAccountWithRekeyInfo(account, info, wallet),
  );
}

test('an account signs for itself and for a watch account that is rekeyed to it', async () => {
  expectSignedBy(await sign(alice), alice, payment(alice));
  rekeyed = { 'zun-mainnet': { [watched]: bob } };
  expectSignedBy(await sign(watched), bob, payment(watched));
});

test('the signer depends on the network of the transaction, not on the account record', async () => {
  rekeyed = { 'zun-mainnet': { [alice]: bob }, 'algorand-mainnet': { [bob]: alice } };
  for (const loaded of ['zun-mainnet', 'algorand-mainnet'] as const) {
    await loadRekeyState(alice, loaded);
    await loadRekeyState(bob, loaded);
    for (const [network, signer] of [
      ['zun-mainnet', bob],
      ['algorand-mainnet', alice],
    ] as const) {
      for (const sender of [alice, bob]) {
        expectSignedBy(await sign(sender, network), signer, payment(sender));
        expect(await SecureKeyManager.getSigningInfo(sender, network)).toMatchObject({
          canSign: true,
          signingAddress: signer,
          isRekeyed: signer !== sender,
        });
      }
    }
  }
});

test('a rekeyed account still has its own recovery phrase', async () => {
  rekeyed = { 'zun-mainnet': { [alice]: stranger } };
  await loadRekeyState(alice, 'zun-mainnet');
  expect(await SecureKeyManager.getMnemonic(alice, PIN)).toBe(people[0]!.mnemonic);
});

test('a Ledger signs for itself on one network while rekeyed on the other', async () => {
  rekeyed = { 'zun-mainnet': { [ledger]: alice } };
  await loadRekeyState(ledger, 'zun-mainnet');
  expectSignedBy(await sign(ledger, 'zun-mainnet'), alice, payment(ledger));
  expect(await sign(ledger, 'algorand-mainnet')).toEqual(Uint8Array.of(7));
  expect(ledgerAlgorandService.signTransaction).toHaveBeenCalledWith(
    expect.objectContaining({ derivationIndex: 3, signerAddress: ledger }),
  );
  const { signingAccountId } = await SecureKeyManager.getSigningInfo(ledger, 'algorand-mainnet');
  const info = await SecureKeyManager.getLedgerSigningInfo(signingAccountId!, {
    lookupByAddress: false,
  });
  expect(info).toMatchObject({ deviceId: 'device', isDeviceConnected: true });
});

test('a Ledger signs for an account that is rekeyed to it', async () => {
  rekeyed = { 'zun-mainnet': { [watched]: ledger } };
  const { id } = (await Accounts.findAccountByAddress(ledger))!;
  expect(await SecureKeyManager.getSigningInfo(watched)).toMatchObject({
    canSign: false,
    signingAccountId: id,
    signingAddress: ledger,
  });
  expect(await sign(watched)).toEqual(Uint8Array.of(7));
});

test.each<[string, () => Promise<unknown>, string]>([
  ['a watch account', () => sign(watched), 'Cannot sign transactions for watch-only accounts'],
  ['an address outside the wallet', () => sign(stranger), 'Account not found'],
  [
    'a wrong PIN',
    () => sign(alice, undefined, '000000'),
    'Failed to retrieve private key: Invalid PIN',
  ],
  [
    'an account rekeyed to a stranger',
    () => {
      rekeyed = { 'zun-mainnet': { [alice]: stranger } };
      return sign(alice);
    },
    'Cannot sign transactions for this rekeyed account - signing key not available',
  ],
  [
    'a transaction that cannot be signed',
    () =>
      SecureKeyManager.signTransaction(
        {
          signTxn: () => {
            throw new Error('Bad transaction');
          },
        } as unknown as Transaction,
        alice,
        PIN,
      ),
    'Bad transaction',
  ],
  [
    'the recovery phrase of a Ledger account',
    () => SecureKeyManager.getMnemonic(ledger, PIN),
    'Failed to retrieve recovery phrase: This account type does not have a recovery phrase',
  ],
  [
    'the Ledger details of a standard account',
    () => SecureKeyManager.getLedgerSigningInfo(alice),
    'Account is not Ledger-controlled',
  ],
  [
    'a Ledger account by its address when only ids are looked up',
    () => SecureKeyManager.getLedgerSigningInfo(ledger, { lookupByAddress: false }),
    'Ledger account not found',
  ],
])('%s: rejects with an explanation', async (_, operation, message) => {
  await expect(operation()).rejects.toThrow(message);
});

test('signs nothing and reads no key if the network does not respond', async () => {
  jest.spyOn(NetworkService, 'getInstance').mockReturnValue({
    getCurrentNetworkId: () => 'zun-mainnet',
    getAccountRekeyInfo: () => Promise.reject(new Error('Failed to check rekey status: offline')),
  } as unknown as NetworkService);
  await expect(sign(alice)).rejects.toThrow('Failed to check rekey status: offline');
  expect(released).toEqual([]);
  expect(await SecureKeyManager.getSigningInfo(alice)).toMatchObject({ canSign: true });
  expect(await SecureKeyManager.getSigningInfo(watched)).toMatchObject({ canSign: false });
});

describe('ensureLedgerDeviceReady', () => {
  afterAll(() => ledgerTransportService.stopConnectionHealthMonitoring());

  const ready = async () => {
    const account = (await Accounts.getAllAccounts()).find(({ type }) => type === 'ledger');
    return SecureKeyManager.ensureLedgerDeviceReady(account as never);
  };

  const disconnected = { ...device, connected: false };
  test.each<[string, LedgerDeviceInfo[], boolean, string | undefined]>([
    ['connects to a known device', [disconnected], true, undefined],
    ['times out for a known device', [disconnected], false, 'Ledger device is not available'],
    ['times out without a known device', [], false, 'Ledger device not found'],
  ])('%s', async (_, known, isReachable, message) => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
    const connected = jest
      .spyOn(ledgerTransportService, 'getConnectedDevice')
      .mockReturnValue(null);
    jest.spyOn(ledgerTransportService, 'getDevices').mockReturnValue(known);
    const connect = jest
      .spyOn(ledgerTransportService, 'connect')
      .mockImplementation(async () =>
        isReachable ? (connected.mockReturnValue(device), {} as never) : new Promise(() => {}),
      );
    const outcome = message ? expect(ready()).rejects.toThrow(message) : ready();
    while (connect.mock.calls.length === 0) await new Promise(setImmediate);
    await jest.advanceTimersByTimeAsync(15_000);
    await outcome;
    jest.useRealTimers();
  });

  test('ignores a communication error of the app check, but not a closed app', async () => {
    const verifyApp = jest.spyOn(ledgerAlgorandService, 'verifyApp');
    verifyApp.mockRejectedValue(new LedgerAccountError('', 'LEDGER_COMMUNICATION_ERROR'));
    await ready();
    verifyApp.mockRejectedValue(new Error('The app is closed'));
    await expect(ready()).rejects.toThrow('The app is closed');
  });
});
