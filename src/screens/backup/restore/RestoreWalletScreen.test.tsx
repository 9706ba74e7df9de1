/*
 * Tests the restore screen through the controls and dialogs that a user sees. The file picker and
 * the restart of the app are mocked, and spies on the backup service supply its results, so no
 * real file is read. The helpers each do one step and build on each other: open the screen, select
 * a file, then enter the password. The lock state lives in a store outside the screen, so the
 * tests set it directly.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { person } from '~/devnet/people';
import { deferred } from '~/tests/support/walletFixture';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { BackupService } from '@/services/backup/BackupService';
import type { Friend } from '@/services/friends/friend';
import type { AccountRecord } from '@/services/model/types';
import { authStore } from '@/stores/auth/lockState';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { RestoreWalletScreen } from './RestoreWalletScreen';

/**
 * Jest moves its mock calls above the declarations and lets their factories use only outer
 * variables whose names start with "mock". The picker reads the flag when it is called, after this
 * line has run.
 */
let mockIsPicking = false;
jest.mock('expo-document-picker', () => ({
  async getDocumentAsync() {
    // The rejection ends in the error dialog of the restore hook, which makes a second call
    // visible to the test.
    if (mockIsPicking) throw new Error('Different document picking in progress');
    mockIsPicking = true;
    // Keeps the picker open for a moment. Without the wait, the flag would be false again before a
    // second press arrived.
    await new Promise(setImmediate);
    mockIsPicking = false;
    // The name has to pass the hook's check of the extension, or the password form would not open.
    return { assets: [{ uri: 'file:///a', name: 'a.zunbackup' }] };
  },
}));
jest.mock('@/platform/runtime/reloadApp', () => ({ reloadApp: jest.fn() }));

const Stack = createNativeStackNavigator();
async function openScreen() {
  await render(
    <ThemeProvider>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen name="RestoreWallet" component={RestoreWalletScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </ThemeProvider>,
  );
}
async function selectFile() {
  await fireEvent.press(await screen.findByRole('button', { name: 'Select Backup File' }));
}
/**
 * The field must start empty. This matters on the second use in a test, after a lock, when nothing
 * typed before may be left.
 */
async function decryptFile() {
  const field = await screen.findByLabelText('Password');
  expect(field).toHaveDisplayValue('');
  await fireEvent.changeText(field, 'correct horse');
  await fireEvent.press(screen.getByRole('button', { name: 'Decrypt' }));
}
/**
 * The password form must be gone while the app is locked, because hiding it is what makes it
 * forget the typed text.
 */
async function lockAndUnlock() {
  await act(async () => authStore.setState({ isLocked: true }));
  expect(screen.queryByLabelText('Password')).toBeNull();
  await act(async () => authStore.setState({ isLocked: false }));
}

test('a double tap opens the file picker once, as phones take a moment to show it', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await openScreen();
  const button = await screen.findByRole('button', { name: 'Select Backup File' });
  // Neither press is awaited, so the second one comes while the first picker is still open.
  await act(async () => {
    void fireEvent.press(button);
    void fireEvent.press(button);
  });
  await screen.findByLabelText('Password');
  expect(alert).not.toHaveBeenCalled();
});

const accountTypes = { standard: 1, watch: 0, rekeyed: 0, ledger: 0, remoteSigner: 2 };

test('a restore lists what it deletes, asks before it changes the mode, and keeps the PIN of the keys it keeps', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  // The lists of dependents run parallel to the names of the lost keys: Rent at index 0 has none,
  // and Holiday at index 1 has Rent and Pension. That is why the warning expected below is about
  // Holiday.
  jest.spyOn(BackupService, 'validateBackupFile').mockResolvedValue({
    createdAt: '',
    appVersion: '1',
    accountCount: 3,
    accountTypes,
    hasFriends: false,
    friendsCount: 0,
    hasRemoteSignerSettings: false,
    lostKeys: {
      names: ['Rent', 'Holiday'],
      dependents: {
        possible: [],
        names: [[], ['Rent', 'Pension']],
        unansweredNetworks: ['algorand-mainnet'],
        isOffline: false,
      },
    },
    newAccounts: [],
    newKeys: [
      { label: 'Savings', address: 'S', type: 'remote_signer' } as AccountRecord,
      { label: 'Old', address: 'O', type: 'watch' } as AccountRecord,
    ],
    lostMessages: ['Rent'],
    lostFriends: ['a.zun', 'b.zun'],
    movedFriends: [{ ilumoName: 'c.zun', address: person('carol').address } as Friend],
    otherMode: 'wallet',
  });
  // The result has one air-gapped account while the checked file had two, so the final message
  // proves that it is built from the result of the restore.
  const restoring = jest.spyOn(BackupService, 'restoreBackup').mockResolvedValue({
    accountCount: 3,
    standardAccountCount: 2,
    watchAccountCount: 0,
    rekeyedAccountCount: 0,
    ledgerAccountCount: 0,
    remoteSignerAccountCount: 1,
    settingsRestored: true,
    friendsCount: 0,
    remoteSignerSettingsRestored: false,
    keptKeys: ['Savings'],
  });
  await openScreen();
  await selectFile();
  await decryptFile();
  await fireEvent(await screen.findByRole('button', { name: 'Restore' }), 'requestClose');
  expect(screen.getByRole('button', { name: 'Restore' })).toBeOnTheScreen(); // Android's back button closes nothing
  // A lock during the confirmation leads back to the password. The file need not be selected
  // again, but it has to be decrypted again.
  await lockAndUnlock();
  expect(screen.queryByRole('button', { name: 'Restore' })).toBeNull();
  await decryptFile();
  expect(await screen.findByText(/deleted from this phone: Rent, Holiday\./)).toBeOnTheScreen();
  expect(
    screen.getByText(
      /Without the key of Holiday nobody can spend what is in Rent, Pension any more/,
    ),
  ).toBeOnTheScreen();
  expect(screen.getByText(/Algorand did not answer/)).toBeOnTheScreen();
  expect(
    screen.getByText(/the messages of Rent, and your friends a\.zun, b\.zun/),
  ).toBeOnTheScreen();
  expect(screen.getByText(/Your friend c\.zun gets another address/)).toBeOnTheScreen();
  expect(screen.getByText(/on a signer phone now: Savings \(S\)\./)).toBeOnTheScreen();
  expect(screen.getByText(/does not have now: Old \(O\)\./)).toBeOnTheScreen();
  expect(screen.getByText('Air-gapped Accounts')).toBeOnTheScreen();
  expect(screen.getByText(/keys of air-gapped accounts are not in this backup/)).toBeOnTheScreen();

  await fireEvent.press(screen.getByRole('button', { name: 'Restore' }));
  await waitFor(() => expect(alert.mock.lastCall?.[0]).toBe('Signer or Wallet?'));
  expect(restoring).not.toHaveBeenCalled();
  // The third argument of the alert is its buttons, and the first of them is "Use as Signer". The
  // restore must therefore get "signer", although the backup comes from a wallet.
  await act(async () => alert.mock.lastCall![2]![0]!.onPress!());
  await waitFor(() => expect(alert.mock.lastCall?.[0]).toBe('Restore Complete'));
  expect(restoring).toHaveBeenCalledWith('file:///a', 'correct horse', 'signer');
  const [, message, buttons] = alert.mock.lastCall!;
  expect(message).toContain('still here: Savings. Your PIN stays the same.');
  expect(message).toContain('1 Air-gapped account(s) have their key only on the signer phone');
  buttons![0]!.onPress!();
  await waitFor(() => expect(reloadApp).toHaveBeenCalled());
});

test('after a lock the file is still chosen, and a check that was still running does not affect the next one', async () => {
  const checks = [deferred<never>(), deferred<never>()];
  // A spy that already exists is returned with its recorded calls, which would spoil the count of
  // two below.
  const validating = jest.spyOn(BackupService, 'validateBackupFile').mockClear();
  for (const { promise } of checks) validating.mockReturnValueOnce(promise);
  await act(async () => authStore.setState({ isLocked: false }));
  await openScreen();
  await selectFile();
  await decryptFile();
  await lockAndUnlock();
  await decryptFile();
  expect(validating).toHaveBeenCalledTimes(2);
  // This check began before the lock, so its failure is dropped. The form shows no error and stays
  // disabled, as the second check is still running.
  await act(async () => checks[0]!.reject(new Error('Damaged')));
  expect(screen.queryByRole('alert')).toBeNull();
  expect(screen.getByLabelText('Password')).toBeDisabled();
  // The current check does report its failure. A plain error, unlike a backup error, gives the
  // general text.
  await act(async () => checks[1]!.reject(new Error('Damaged')));
  expect(screen.getByRole('alert')).toHaveTextContent('Failed to validate backup file');
  expect(screen.getByLabelText('Password')).toBeEnabled();
});
