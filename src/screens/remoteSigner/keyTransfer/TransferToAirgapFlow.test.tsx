import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import type { FrameReaderProps } from '@/components/qr/useFrameReader';
import { biometrics, secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { secretKeyOf } from '@/services/keyStore/records/accountStore';
import { getStorageKeys } from '@/services/messaging/storage/messageStorage';
import type { AccountRecord } from '@/services/model/types';
import { createKeyConfirmation } from '@/services/signer/proofs/keyTransfer';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { TransferToAirgapFlow } from './TransferToAirgapFlow';

let scanner: FrameReaderProps;
jest.mock('@/components/qr/InlineScanner', () => ({
  InlineScanner: (props: FrameReaderProps) => {
    scanner = props;
    return null;
  },
}));
jest.mock('@/stores/auth/lockState', () => ({
  ...jest.requireActual('@/stores/auth/lockState'),
  useIsLocked: () => false,
}));

const PIN = '482915';
const [alice, bob] = [person('alice'), person('bob')];
const prompt = jest.spyOn(secureStorage, 'getItemWithAuth');
const onCancel = jest.fn();
let enrolled: boolean;
let account: AccountRecord;

beforeAll(async () => {
  const capability = { ...(await biometrics.getCapability()), available: true };
  jest
    .spyOn(biometrics, 'getCapability')
    .mockImplementation(async () => ({ ...capability, enrolled }));
  await AccountSecureStorage.storePin(PIN);
  account = await Accounts.importStandardAccount({ mnemonic: alice.mnemonic });
  await Accounts.importStandardAccount({ mnemonic: bob.mnemonic });
  await AccountSecureStorage.setBiometricEnabled(true);
  await generalStorage.setItem(getStorageKeys(account.address).threads, '{"FRIEND":{}}');
});
beforeEach(async () => {
  jest.spyOn(console, 'log').mockReturnValue();
  enrolled = true;
  prompt.mockImplementation((key) => secureStorage.getItem(key));
  await render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <AuthProvider>
        <TransferToAirgapFlow account={account} onSuccess={jest.fn()} onCancel={onCancel} />
      </AuthProvider>
    </SafeAreaInsetsContext>,
  );
});

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));
const hasKey = async () => Boolean(await secureStorage.getItem(secretKeyOf(account.id)));

async function scanConfirmationOf(address: string) {
  const confirmation = await createKeyConfirmation(address, PIN);
  await press('I Understand, Continue');
  await press('Scan Confirmation QR');
  await act(async () => scanner.onScan(confirmation, jest.fn()));
}

test('warns that the account’s messages can’t be read after the transfer', async () => {
  expect(await screen.findByText(/send and read no messages/)).toBeOnTheScreen();
});

test('an earlier biometric authentication does not reveal the key', async () => {
  await AccountSecureStorage.releaseWithBiometrics(account.id, 'For a payment');
  prompt.mockRejectedValue(new Error('User canceled'));
  await press('I Understand, Continue');
  await screen.findByText('Authentication required to access private key. Please try again.');
  expect(screen.queryByLabelText('Private key code')).toBeNull();
});

test('asks for the PIN if no fingerprint is enrolled any more', async () => {
  enrolled = false;
  await press('I Understand, Continue');
  expect(await screen.findByText('Authentication Required')).toBeOnTheScreen();
});

test('the confirmation of another account does not allow the removal of the key', async () => {
  await scanConfirmationOf(bob.address);
  await screen.findByText(/does not match expected signer/);
  expect(screen.queryByText('Remove Key and Complete Transfer')).toBeNull();
  expect(await hasKey()).toBe(true);
});

test('a confirmed key is kept until the user removes it', async () => {
  await scanConfirmationOf(alice.address);
  await screen.findByText('Verification Successful');
  await press('Cancel');
  expect(onCancel).toHaveBeenCalled();
  expect(await hasKey()).toBe(true);
});

test('nothing can be transferred while the key is missing on this phone', async () => {
  await AccountSecureStorage.deleteAccount(account.id);
  prompt.mockClear();
  await press('I Understand, Continue');
  expect(
    await screen.findByText(/is missing on this phone. Import its recovery/),
  ).toBeOnTheScreen();
  expect(prompt).not.toHaveBeenCalled();
});
