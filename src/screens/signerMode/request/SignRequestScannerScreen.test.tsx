/*
 * Scans a request for an account whose key has been removed from the phone, and checks that the
 * user gets a "Missing Keys" alert that names the address.
 */
import { act, render, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { InScreen } from '~/tests/support/InScreen';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { useWalletStore } from '@/stores/walletStore';
import { SignRequestScannerScreen } from './SignRequestScannerScreen';

/**
 * The mocked camera stores its read callback here, so the test can deliver a code as if the camera
 * had seen it. It is set only once the screen has rendered.
 */
let scan: (text: string) => void;
jest.mock('@/components/qr/QRCamera', () => ({
  QRCamera: ({ onRead }: { onRead: typeof scan }) => {
    scan = onRead;
    return null;
  },
}));

test('a request for a key that is missing on this phone is refused before the review', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  const { mnemonic } = person('alice');
  const { id, address } = await MultiAccountWalletService.importStandardAccount({ mnemonic });
  // Removes the stored key, while the account itself is expected to stay in the wallet's list.
  await AccountSecureStorage.deleteAccount(id); // as after a move to a new phone
  await useWalletStore.getState().refresh();
  // The address in s is the one that the alert has to name.
  const txns = [{ i: 0, b: '', s: address }];
  const request = { v: 1, t: 'req', id: '1', ts: Date.now(), txns };

  await render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <InScreen>
        <SignRequestScannerScreen />
      </InScreen>
    </SafeAreaInsetsContext>,
  );
  await act(async () => scan(JSON.stringify(request)));
  // The screen looks for missing keys asynchronously before it answers, so the alert may come
  // after the scan call has returned.
  await waitFor(() => expect(alert).toHaveBeenCalled());
  // Compares the title and message alone and leaves out the buttons, which hold a callback.
  expect(alert.mock.lastCall!.slice(0, 2)).toEqual([
    'Missing Keys',
    expect.stringContaining(address),
  ]);
});
