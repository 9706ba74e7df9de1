/*
 * These tests cover accounts whose key the wallet doesn't keep itself: accounts on a Ledger
 * device, accounts rekeyed to another address and accounts on a signer phone. Calls go through the
 * `Accounts` service, while spies on the two Ledger services answer from `connected` and `derive`
 * instead of hardware. The stores and `connected` are set up again before each test, so a test can
 * change them without affecting the next one.
 */
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { encodeAddress } from '@/utils/codecs/address';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { InvalidAddressError, LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountType, type LedgerAccountRecord } from '@/services/model/types';

/**
 * The scan test expects `type` to reach the transport service as `transportType`.
 */
const device: LedgerDeviceInfo = {
  id: 'bluetooth',
  name: 'Nano X',
  type: 'ble',
  connected: true,
  lastSeen: '',
};
/**
 * Builds the same account for an index on each call. Index 0 gives an address of 32 bytes of value
 * 1 and the public key '01' repeated 32 times, so both describe the same bytes. Without `padStart`
 * the key would have 32 digits instead of 64.
 */
const derive = (derivationIndex: number): LedgerDerivedAccount => ({
  address: encodeAddress(new Uint8Array(32).fill(derivationIndex + 1)),
  publicKey: (derivationIndex + 1).toString(16).padStart(2, '0').repeat(32),
  derivationPath: `m/44'/283'/${derivationIndex}'/0/0`,
  derivationIndex,
});

let stores: CrashingStores;
/**
 * Tests assign to this to plug in another device or none. The spy reads it at the time of the
 * call, so a change made in the middle of a test takes effect.
 */
let connected: LedgerDeviceInfo | null;

beforeEach(() => {
  // Some of the failures provoked here are logged by the services, which would clutter the test
  // output.
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  connected = device;
  jest.spyOn(ledgerTransportService, 'getConnectedDevice').mockImplementation(() => connected);
  // This connects `device` whatever id was asked for, so an id such as 'usb' in a result must come
  // from the argument of the scan.
  jest.spyOn(ledgerTransportService, 'connect').mockImplementation(async () => {
    connected = device;
    return {} as never;
  });
  jest
    .spyOn(ledgerAlgorandService, 'deriveAccount')
    .mockImplementation(async (index) => derive(index));
  // A start of 0 and a count of 5 give the indexes 0 to 4.
  jest
    .spyOn(ledgerAlgorandService, 'deriveAccounts')
    .mockImplementation(async (start, count) =>
      Array.from({ length: count }, (_, i) => derive(start + i)),
    );
});
afterEach(() => {
  // Restoring the mocks doesn't bring back the real clock, which one of the tests replaces.
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const importLedger = (derivationIndex = 0) =>
  Accounts.importLedgerAccount({ deviceId: device.id, derivationIndex });

describe('Ledger accounts', () => {
  test('the first one creates the wallet and stays active when another is added', async () => {
    const first = await importLedger();
    const { address, publicKey, derivationPath } = derive(0);
    expect(first).toMatchObject({ address, publicKey, derivationPath, deviceId: device.id });
    expect(first).toMatchObject({ deviceName: 'Nano X', label: 'Ledger Account 1' });
    await importLedger(1);
    expect(await Accounts.getCurrentWallet()).toMatchObject({ activeAccountId: first.id });
    // Index 1 derives the same address as the import before it, so this is a duplicate.
    await expect(importLedger(1)).rejects.toMatchObject({ code: 'ACCOUNT_EXISTS' });
  });

  // Each row holds the expected error code and a function. The function delays the call until the
  // test runs, when `beforeEach` has installed the spies. The blank device id counts as missing,
  // and the mismatch row combines index 0 with the path of index 1.
  test.each<[string, () => Promise<unknown>]>([
    [
      'LEDGER_DEVICE_ID_REQUIRED',
      () => Accounts.importLedgerAccount({ deviceId: ' ', derivationIndex: 0 }),
    ],
    ['LEDGER_INVALID_DERIVATION_INDEX', () => importLedger(-1)],
    [
      'LEDGER_DERIVATION_MISMATCH',
      () =>
        Accounts.importLedgerAccount({
          deviceId: device.id,
          derivationIndex: 0,
          derivationPath: derive(1).derivationPath,
        }),
    ],
    ['LEDGER_DEVICE_REQUIRED', () => Accounts.detectLedgerAccounts({ ...device, id: '' })],
    ['LEDGER_DEVICE_MISMATCH', () => Accounts.detectLedgerAccounts(device, { deviceId: 'x' })],
    [
      'LEDGER_INVALID_DERIVATION_INDEX',
      () => Accounts.detectLedgerAccounts(device, { startIndex: -1 }),
    ],
    [
      'LEDGER_INVALID_DERIVATION_COUNT',
      () => Accounts.detectLedgerAccounts(device, { count: 2.5 }),
    ],
    ['LEDGER_INVALID_DERIVATION_COUNT', () => Accounts.detectLedgerAccounts(device, { count: 0 })],
  ])('%s', async (code, operation) => {
    await expect(operation()).rejects.toMatchObject({ code });
  });

  test('a watch account becomes a Ledger account and keeps its id', async () => {
    const { id } = await Accounts.addWatchAccount({ address: derive(0).address });
    const [row] = await Accounts.detectLedgerAccounts(device);
    // The row names the watch account in `accountId`, but `existsInWallet` stays false because the
    // address can still be imported as a Ledger account.
    expect(row).toMatchObject({ existsInWallet: false, accountId: id });
    expect(await importLedger()).toMatchObject({ id, type: 'ledger', deviceId: device.id });
    // Matching against an array also compares the length, so this proves that no second record was
    // added.
    expect(await Accounts.getAllAccounts()).toMatchObject([{ id, type: 'ledger' }]);
    expect((await Accounts.detectLedgerAccounts(device))[0]).toMatchObject({
      existsInWallet: true,
    });
  });

  test('an import does not connect to the device', async () => {
    // A device is connected, but not the one the import asks for. The import has to fail instead
    // of switching devices.
    connected = { ...device, id: 'another' };
    await expect(importLedger()).rejects.toThrow(LedgerDeviceNotConnectedError);
    expect(ledgerTransportService.connect).not.toHaveBeenCalled();
  });

  test('a scan connects to the device, marks known accounts and updates their device id', async () => {
    const known = await importLedger(1);
    // With no device connected, the scan has to connect by itself.
    connected = null;
    const usb = { ...device, id: 'usb' };
    const rows = await Accounts.detectLedgerAccounts(usb);
    expect(ledgerTransportService.connect).toHaveBeenCalledWith('usb', { transportType: 'ble' });
    expect(rows.map((row) => row.derivationIndex)).toEqual([0, 1, 2, 3, 4]);
    // The known account has index 1, so only the second of the five rows has an id. `...Array(3)`
    // spreads into three undefined values for the rest.
    expect(rows.map((row) => row.accountId)).toEqual([undefined, known.id, ...Array(3)]);
    expect((await Accounts.getAllAccounts())[0]).toMatchObject({ deviceId: 'usb' });
  });

  test('the time of the last connection is updated once a minute', async () => {
    const { id, lastDeviceConnection } = await importLedger();
    // Sets the clock to a number of seconds after the stored time. The functions in `doNotFake`
    // stay real, so asynchronous code that waits for them goes on without the test advancing the
    // clock.
    const later = (seconds: number) =>
      jest.useFakeTimers({
        now: Date.parse(lastDeviceConnection!) + seconds * 1000,
        doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'],
      });
    // Reading the account is what updates the time, so each call is both the action and the check.
    const connection = async () =>
      ((await Accounts.getAccount(id)) as LedgerAccountRecord).lastDeviceConnection;
    // 30 seconds are less than a minute, so the old time stays; 120 seconds are more, so the next
    // read replaces it.
    later(30);
    expect(await connection()).toBe(lastDeviceConnection);
    later(120);
    // The fake clock stands still between calls, so the exact comparison can't miss by a
    // millisecond.
    expect(await connection()).toBe(new Date().toISOString());
    // The new time must also be in the stored record, not just in the returned account.
    expect(stores.wallet.get('zun_wallet_metadata')).toContain(new Date().toISOString());
  });
});

describe('importAuthAccount', () => {
  // The auth address is the one that `importLedger()` adds with its default index 0, so a test
  // decides by its import whether the wallet can sign.
  const authAccount = {
    address: derive(7).address,
    authAddress: derive(0).address,
    networkName: 'Algorand',
  };

  test('needs an existing wallet', async () => {
    await expect(Accounts.importAuthAccount({ authAccount })).rejects.toThrow(
      'Cannot create wallet with this account type',
    );
    await importLedger();
    const account = await Accounts.importAuthAccount({ authAccount });
    expect(account).toMatchObject({ label: 'Auth Account (Algorand)', canSign: true });
    // No `firstSeen` was given, so there is no time to convert.
    expect(account.rekeyedAt).toBeUndefined();
    await expect(Accounts.importAuthAccount({ authAccount })).rejects.toThrow(
      `Account ${authAccount.address} already exists in wallet`,
    );
  });

  test('adds an account that cannot sign if its auth account is not in the wallet', async () => {
    // Index 3 gives an address other than the auth address, which is therefore not in the wallet.
    await importLedger(3);
    const found = { ...authAccount, firstSeen: 1_700_000_000_000 };
    expect(await Accounts.importAuthAccount({ authAccount: found })).toMatchObject({
      canSign: false,
      rekeyedAt: '2023-11-14T22:13:20.000Z',
    });
  });
});

describe('accounts on a signer phone', () => {
  const signer = { signerDeviceId: 'phone', signerDeviceName: 'Old phone' };

  test('can be the first account of a wallet', async () => {
    const { address, publicKey } = derive(0);
    const account = await Accounts.addRemoteSignerAccount({ address, publicKey, ...signer });
    expect(account).toMatchObject({ ...signer, publicKey, label: 'Remote Signer 1' });
    expect(await Accounts.getCurrentWallet()).toMatchObject({ activeAccountId: account.id });
    // The address is checked outside the `try` block, so the error keeps its class instead of
    // being wrapped.
    await expect(
      Accounts.addRemoteSignerAccount({ address: 'x', publicKey, ...signer }),
    ).rejects.toThrow(InvalidAddressError);
  });

  test('a converted standard account keeps its label and colour, and its key is deleted', async () => {
    const { mnemonic } = Accounts.generateWallet();
    const account = await Accounts.importStandardAccount({ mnemonic, label: 'Mine' });
    // `avatarUrl` stands for a field that the conversion doesn't copy; its absence below shows
    // that the record is built from a fixed list of fields.
    await Accounts.updateAccountMetadata(account.id, (current) => ({ ...current, avatarUrl: 'x' }));
    const { id, address, publicKey, color, createdAt } = account;

    await Accounts.convertStandardToRemoteSigner(id, 'phone');
    const [converted] = await Accounts.getAllAccounts();
    expect(converted).toMatchObject({ id, address, publicKey, color, createdAt, label: 'Mine' });
    expect(converted).toMatchObject({ type: AccountType.REMOTE_SIGNER, signerDeviceId: 'phone' });
    expect(converted).not.toHaveProperty('avatarUrl');
    expect(await AccountSecureStorage.readSecret(id)).toBeNull();
  });

  test('a watch account cannot be converted', async () => {
    const { id } = await Accounts.addWatchAccount({ address: derive(0).address });
    await expect(Accounts.convertStandardToRemoteSigner(id, 'phone')).rejects.toThrow(
      'Cannot convert account type watch to remote signer',
    );
  });
});
