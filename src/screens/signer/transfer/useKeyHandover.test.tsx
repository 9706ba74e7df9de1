/*
 * Checks where a key handover goes after `begin` when biometrics are switched on in the app: to
 * the QR code if a finger is enrolled, otherwise to the disclaimer with a request for the PIN.
 */
import { act, renderHook } from '@testing-library/react-native';

import { biometrics } from '@/platform/adapters';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { useKeyHandover } from './useKeyHandover';

test.each([
  [true, { phase: 'displaying_qr' }],
  [false, { phase: 'disclaimer', asksForPin: true }],
])('with biometrics switched on and a finger known: %s, it goes to %j', async (enrolled, step) => {
  // Read before the spy replaces the method, so the mock keeps the other fields as they were.
  const capability = await biometrics.getCapability();
  jest
    .spyOn(biometrics, 'getCapability')
    .mockResolvedValue({ ...capability, available: true, enrolled });
  jest
    .spyOn(biometrics, 'authenticate')
    .mockResolvedValue(enrolled ? { success: true } : { success: false, error: 'not_enrolled' });
  const account = await Accounts.createStandardAccount({});
  await AccountSecureStorage.setBiometricEnabled(true);

  const { result } = await renderHook(() => useKeyHandover(account, jest.fn()));
  await act(() => result.current.begin());
  // `toMatchObject` compares the listed fields alone; the step may carry more.
  expect(result.current.step).toMatchObject(step);
});
