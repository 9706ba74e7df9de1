/*
 * Tests how account records follow the rekey state of a network: which account can sign, and how a
 * record gets its own type back. The wallet has one account of each kind plus a second standard
 * one, and `stranger` is an address outside it. The manager stores nothing, so the tests pass
 * records in and check the returned ones, partly by identity.
 */
import { crashingStores } from '~/tests/support/crashingStores';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import type { RekeyInfo } from '@/services/network/types';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { MultiAccountWalletService as Accounts } from './MultiAccountWalletService';
import { newAccountFields, newWallet } from './record/newRecords';
import { hasOwnKey, rekeyedAccount } from '@/services/model/ownAccount';
import { RekeyManager } from './rekeyManager';
import type {
  AccountRecord,
  LedgerAccountRecord,
  RekeyedAccountRecord,
} from '@/services/model/types';

const manager = RekeyManager.getInstance();
const device: LedgerDeviceInfo = {
  id: 'device',
  name: 'Nano',
  type: 'ble',
  connected: false,
  lastSeen: '',
};

/**
 * Each call generates a new address, so a lookup by address can't match two accounts. The picture
 * is there to check that display fields survive a rekey and its removal.
 */
const fields = (label: string) => ({
  ...newAccountFields(Accounts.generateWallet().account.address, label),
  avatarUrl: 'https://pictures.test/1',
});
const standard: AccountRecord = {
  ...fields('Standard'),
  type: 'standard',
  mnemonic: '',
  hasBackup: true,
};
/**
 * The second spread must come last, as it replaces the address that `standard` brings along.
 */
const other: AccountRecord = { ...standard, ...fields('Other') };
const watch: AccountRecord = { ...fields('Watch'), type: 'watch', source: 'manual_import' };
const ledger: LedgerAccountRecord = {
  ...fields('Ledger'),
  type: 'ledger',
  deviceId: device.id,
  deviceName: device.name,
  derivationIndex: 3,
  derivationPath: "m/44'/283'/3'/0/0",
};
const signer: AccountRecord = {
  ...fields('Signer'),
  type: 'remote_signer',
  signerDeviceId: 'phone',
  signerDeviceName: 'Old phone',
  pairedAt: '2026-01-01T00:00:00.000Z',
};
const wallet = newWallet([standard, other, watch, ledger, signer]);
const stranger = Accounts.generateWallet().account.address;

const to = (authAddress: string, rekeyedAt?: number): RekeyInfo => ({
  isRekeyed: true,
  authAddress,
  rekeyedAt,
});
const update = (account: AccountRecord, info: RekeyInfo) =>
  manager.updateAccountWithRekeyInfo(account, info, wallet);

beforeEach(async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  crashingStores();
  // No other account gets a key here, which is how `withoutRekey` can tell a standard account from
  // the rest in the tests of old records.
  await AccountSecureStorage.storeAccount(standard, new Uint8Array(64).fill(1));
});
afterEach(() => jest.restoreAllMocks());

// The two booleans are the expected `canSign` and `originalOwner`. The wallet contains the Ledger
// account, but without a known device it can't sign. In these rows, only the standard account is
// the original owner.
test.each<[string, AccountRecord, string, boolean, boolean]>([
  ['a standard account to another one', standard, other.address, true, true],
  ['a standard account to a stranger', standard, stranger, false, true],
  ['a standard account to a signer phone', standard, signer.address, true, true],
  ['a standard account to an unknown Ledger', standard, ledger.address, false, true],
  ['a watch account to a watch account', watch, watch.address, false, false],
  ['a Ledger account to a standard one', ledger, standard.address, true, false],
])('%s', async (_, account, authAddress, canSign, originalOwner) => {
  const rekeyed = await update(account, to(authAddress, 1_700_000_000_000));
  expect(rekeyed).toMatchObject({
    id: account.id,
    type: 'rekeyed',
    authAddress,
    canSign,
    originalOwner,
    rekeyedAt: '2023-11-14T22:13:20.000Z',
  });
});

test('a Ledger can sign if its device is known, also before the stored devices were loaded', async () => {
  // The list stays empty until `loadDevices` has run, so an answer given without loading the
  // devices would be false.
  const getDevices = jest.spyOn(ledgerTransportService, 'getDevices').mockReturnValue([]);
  jest
    .spyOn(ledgerTransportService, 'loadDevices')
    .mockImplementation(async () => void getDevices.mockReturnValue([device]));
  expect(await update(watch, to(ledger.address))).toHaveProperty('canSign', true);
  // Only the auth address is looked up, so `X` need not be in the wallet. The device has to be
  // known, but not connected.
  expect(await manager.checkSigningAuthority('X', ledger.address, wallet)).toMatchObject({
    accountAddress: 'X',
    signingAccountId: ledger.id,
    isLedger: true,
    deviceConnected: false,
    deviceAvailable: true,
    transportType: 'ble',
  });
});

test.each<[string, AccountRecord]>([
  ['standard', standard],
  ['watch', watch],
  ['ledger', ledger],
  ['remote_signer', signer],
])(
  'a %s account gets its own type back on a network where it is not rekeyed',
  async (_, account) => {
    const rekeyed = await update(account, to(other.address));
    // The round trip does what storing does, such as dropping undefined fields. The account's own
    // kind has to survive it.
    const stored = JSON.parse(JSON.stringify(rekeyed));
    expect(await update(stored, { isRekeyed: false })).toEqual(account);
    // Here the record is still rekeyed. Its key is nevertheless the account's own, so it must not
    // be taken for a watch account's.
    expect(hasOwnKey(stored)).toBe(account.type === 'standard');
  },
);

describe('a rekeyed record of an earlier version', () => {
  // Without `ownKind` and with `originalOwner` set to false, the record gives no hint of its
  // former type, not even for the standard account.
  const old = (account: AccountRecord): RekeyedAccountRecord => {
    const { ownKind, ...record } = rekeyedAccount(account, {
      authAddress: other.address,
      canSign: true,
    });
    return { ...record, originalOwner: false };
  };

  test('becomes a standard account if its key is stored, otherwise a watch account', async () => {
    expect(await update(old(standard), { isRekeyed: false })).toHaveProperty('type', 'standard');
    // No key is stored under this id, and the record no longer says that it was a Ledger account,
    // so watch is what remains.
    expect(await update(old(ledger), { isRekeyed: false })).toHaveProperty('type', 'watch');
  });

  test('does not change while the key store cannot be read', async () => {
    // A key store that can't be read is not the same as a missing key. If it were treated so, an
    // account with a key would become a watch account.
    jest.spyOn(AccountSecureStorage, 'readSecret').mockRejectedValue(new Error('busy'));
    const record = old(standard);
    expect(await update(record, { isRekeyed: false })).toBe(record);
  });
});

test('returns the same object if nothing has changed, and removes an unknown time', async () => {
  // `toBe` checks identity: an equal copy would not do, as callers can use the same object to see
  // that nothing changed.
  expect(await update(standard, { isRekeyed: false })).toBe(standard);
  const rekeyed = await update(standard, to(other.address, 1));
  expect(await update(rekeyed, to(other.address, 1))).toBe(rekeyed);
  // No time differs from the recorded time of 1 ms, so a new record is made and the old time is
  // cleared.
  expect(await update(rekeyed, to(other.address))).toHaveProperty('rekeyedAt', undefined);
});

test('rekeyToLedger and rekeyToAirgap return the new record, or reject unsuitable accounts', async () => {
  // The rekey succeeds although no device is known; that only makes `canSign` false.
  const toLedger = await manager.rekeyToLedger(standard, ledger, wallet);
  expect(toLedger).toMatchObject({
    authAddress: ledger.address,
    canSign: false,
    originalOwner: true,
    rekeyedFrom: standard.address,
  });
  // `EARLIER` differs from the account's address, which shows that a second rekey keeps the first
  // source instead of setting it again.
  const moved = { ...toLedger, rekeyedFrom: 'EARLIER' };
  expect(await manager.rekeyToAirgap(moved, signer, wallet)).toMatchObject({
    authAddress: signer.address,
    canSign: true,
    originalOwner: true,
    rekeyedFrom: 'EARLIER',
  });
  await expect(manager.rekeyToLedger(ledger, ledger, wallet)).rejects.toMatchObject({
    code: 'LEDGER_INVALID_REKEY_SOURCE',
  });
  // The target is in the wallet but has the wrong type, which is reported like a missing account.
  await expect(manager.rekeyToLedger(standard, signer, wallet)).rejects.toMatchObject({
    code: 'LEDGER_ACCOUNT_NOT_FOUND',
  });
  await expect(manager.rekeyToAirgap(standard, ledger, wallet)).rejects.toThrow(
    'Airgap signer account not found in wallet',
  );
});
