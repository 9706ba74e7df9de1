import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { deferred } from '~/tests/support/walletFixture';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SignerAuthModal } from './SignerAuthModal';

const PIN = '135791';
const onSuccess = jest.fn();
const onCancel = jest.fn();
const modal = <SignerAuthModal transactionCount={2} onSuccess={onSuccess} onCancel={onCancel} />;

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
async function enter(digits: string) {
  for (const digit of digits) await press(digit);
}

beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  for (const mock of [onSuccess, onCancel]) mock.mockReset();
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockImplementation(async (pin) => pin === PIN);
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
  globalThis.ZUN_FINGERPRINT = undefined;
});

test('returns the correct PIN, and counts a wrong one', async () => {
  await render(modal);
  expect(screen.getByText('Sign 2 transactions')).toBeOnTheScreen();
  await enter('000000');
  expect(screen.getByText('Incorrect PIN. 4 attempts remaining.')).toBeOnTheScreen();
  await enter(PIN);
  expect(onSuccess.mock.calls).toEqual([[PIN]]);
});

test('five wrong PINs lock the keypad for 30 seconds', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  await render(modal);
  for (let i = 0; i < 5; i++) await enter('000000');
  expect(screen.getByText('Too many attempts. Try again in 30 seconds.')).toBeOnTheScreen();
  await enter(PIN);
  expect(onSuccess).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(30_000));
  await enter(PIN);
  expect(onSuccess).toHaveBeenCalledTimes(1);
});

test('a PIN authorises nothing if the modal closes while it is checked', async () => {
  const check = deferred<boolean>();
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockReturnValue(check.promise);
  const { unmount } = await render(modal);
  await enter(PIN);
  await unmount();
  await act(async () => check.resolve(true));
  expect(onSuccess).not.toHaveBeenCalled();
});

test('a fingerprint authorises without a PIN if biometrics are enabled', async () => {
  jest.spyOn(AccountSecureStorage, 'isBiometricEnabled').mockResolvedValue(true);
  globalThis.ZUN_FINGERPRINT = () => true;
  await render(modal);
  await act(async () => {});
  expect(onSuccess.mock.calls).toEqual([[]]);
});
