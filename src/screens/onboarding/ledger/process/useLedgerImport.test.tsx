import { act, renderHook } from '@testing-library/react-native';

import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { LedgerDeviceNotConnectedError } from '@/services/model/errors';
import type { DetectedLedgerAccount } from '@/services/model/types';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { encodeAddress } from '@/utils/codecs/address';
import { initialImportState } from './importReducer';
import { useLedgerImport } from './useLedgerImport';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const device = {
  id: '1:2',
  name: 'Nano S',
  type: 'usb' as const,
  connected: true,
  lastSeen: '',
};
const accounts = [0, 1].map((derivationIndex): DetectedLedgerAccount => ({
  derivationIndex,
  derivationPath: `m/44'/283'/${derivationIndex}'/0/0`,
  address: encodeAddress(new Uint8Array(32).fill(derivationIndex)),
  publicKey: '00'.repeat(32),
  existsInWallet: false,
}));
const actions = { onDeviceNeeded: jest.fn(), onImported: jest.fn() };

async function importer(connected = true) {
  const state = { ...initialImportState, accounts, selectedIndexes: new Set([0, 1]) };
  const { result } = await renderHook(() =>
    useLedgerImport({ ...device, connected }, state, jest.fn(), () => 'Name', actions),
  );
  return result;
}

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.clearAllMocks();
});

test('an account that fails does not stop the import of the others', async () => {
  const add = jest.spyOn(Accounts, 'importLedgerAccount');
  add.mockRejectedValueOnce(new Error('Disk full')).mockResolvedValueOnce({} as never);
  const result = await importer();
  await act(() => result.current.importAccounts());
  expect(actions.onImported.mock.calls).toEqual([[1, 1]]);
  expect(result.current.lastImported).toEqual(accounts);
});

test('reports a failure when no account could be imported', async () => {
  const failure = new LedgerDeviceNotConnectedError('Specified Ledger device is gone');
  jest.spyOn(Accounts, 'importLedgerAccount').mockRejectedValue(failure);
  const result = await importer();
  await act(() => result.current.importAccounts());
  expect(actions.onImported).not.toHaveBeenCalled();
  expect(showDialog).toHaveBeenCalledWith(
    'Import Failed',
    'Specified Ledger device is gone\n\nConnect your Ledger and unlock it.',
  );
});

test('asks for the device when it is not connected', async () => {
  const result = await importer(false);
  await act(() => result.current.importAccounts());
  await act(() => result.current.verify(accounts[0]!));
  expect(actions.onDeviceNeeded).toHaveBeenCalledTimes(2);
});

test('the verification fails when the device has another address', async () => {
  jest.spyOn(ledgerAlgorandService, 'verifyApp').mockResolvedValue({} as never);
  const derive = jest.spyOn(ledgerAlgorandService, 'deriveAccount');
  derive.mockResolvedValue({ ...accounts[1]!, derivationIndex: 0 });
  const result = await importer();
  await act(() => result.current.verify(accounts[0]!));
  expect(jest.mocked(showDialog).mock.calls).toEqual([
    ['Verify on Ledger', expect.stringContaining(accounts[0]!.address)],
    ['Verification Failed', expect.stringContaining('another address')],
  ]);
});
