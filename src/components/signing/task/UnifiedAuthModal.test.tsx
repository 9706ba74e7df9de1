/*
 * Drives the authorisation dialog through its buttons, with the PIN check, the alerts and the
 * fingerprint result replaced by mocks. Most of the tests render the modal in an `AuthProvider`,
 * type a PIN or press a button, and then look at what reached `onSuccess` and `onCancel`. Deferred
 * promises hold a check or an action open, so that a test can act in between and settle it later.
 * The last test needs no modal: it runs `useAuthorisedTask` by itself and calls the `onSuccess`
 * that the hook hands out.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { deferred } from '~/tests/support/walletFixture';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { BluetoothRefusedError } from '@/services/model/errors';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { UnifiedAuthModal, type UnifiedAuthModalProps } from './UnifiedAuthModal';
import { useAuthorisedTask } from './useAuthorisedTask';

const PIN = '135791';
const alert = jest.fn();
const onSuccess = jest.fn();
const onCancel = jest.fn();

/**
 * Props given to a test come last and override the defaults, so `modal({ visible: false })` hides
 * the same dialog on a rerender.
 */
const modal = (props: Partial<UnifiedAuthModalProps> = {}) => (
  <AuthProvider>
    <UnifiedAuthModal visible onSuccess={onSuccess} onCancel={onCancel} {...props} />
  </AuthProvider>
);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * Each press is awaited, so that the state after one digit has settled before the next one is
 * typed.
 */
async function enter(digits: string) {
  for (const digit of digits) await press(digit);
}
const goBack = () => fireEvent(screen.root!, 'requestClose'); // the root element is the modal

// The three shared mocks are reset and not just cleared, because some tests give `onSuccess` a
// return value that would otherwise carry over. The PIN check is replaced at the storage, so
// `checkPin` and the counting of attempts still run.
beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  for (const mock of [alert, onSuccess, onCancel]) mock.mockReset();
  jest.spyOn(Alert, 'alert').mockImplementation(alert);
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockImplementation(async (pin) => pin === PIN);
});
// The fingerprint stub is a plain global that `restoreAllMocks` doesn't touch, so it has to be
// removed by hand.
afterEach(() => {
  jest.restoreAllMocks();
  globalThis.ZUN_FINGERPRINT = undefined;
});

test('the right PIN is passed on once, and nothing can be typed until the authorised action has ended', async () => {
  // Stays pending until the test resolves it, which keeps the dialog in its working state.
  const action = deferred<void>();
  onSuccess.mockReturnValue(action.promise);
  await render(modal());
  await enter(PIN);
  expect(await screen.findByText('Processing Transaction')).toBeOnTheScreen();
  expect(onSuccess.mock.calls).toEqual([[PIN]]);
  // The request to close is ignored while the action runs, as the card passes it on only while it
  // waits for the user or when it has an `onStop`.
  await goBack();
  expect(onCancel).not.toHaveBeenCalled();
  expect(screen.queryByRole('button')).toBeNull();

  // The test leaves `visible` set, so the end of the action brings back the keypad.
  await act(async () => action.resolve());
  expect(screen.getByRole('button', { name: '1' })).toBeEnabled();
});

test('going back while the PIN is checked does not cancel what is then authorised', async () => {
  const check = deferred<boolean>();
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockReturnValue(check.promise);
  await render(modal());
  await enter(PIN);
  await goBack();
  // While a PIN is checked, "Cancel" stays in place but is disabled. It gives way to the waiting
  // text only once the action runs.
  expect(screen.getByRole('button', { name: 'Cancel' })).toBeDisabled();
  expect(onCancel).not.toHaveBeenCalled();
  await act(async () => check.resolve(true));
  expect(onSuccess).toHaveBeenCalledTimes(1);
});

test('a PIN checked after the modal was hidden authorises nothing', async () => {
  const check = deferred<boolean>();
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockReturnValue(check.promise);
  const { rerender } = await render(modal());
  await enter(PIN);
  // Hiding the modal unmounts the card while the check is still pending, so the late result
  // belongs to a dialog that is gone.
  await rerender(modal({ visible: false }));
  await act(async () => check.resolve(true));
  expect(onSuccess).not.toHaveBeenCalled();
});

test('five wrong PINs disable the keypad for 30 seconds', async () => {
  await render(modal({ biometricEnabled: true }));
  // Four wrong PINs out of five: the first leaves 5 - 1 = 4 attempts, the fourth leaves 1.
  for (const left of [4, 3, 2, 1]) {
    await enter('000000');
    expect(alert).toHaveBeenLastCalledWith(
      'Incorrect PIN',
      `${left} attempts remaining`,
      expect.anything(),
      undefined,
    );
  }
  jest
    .mocked(AccountSecureStorage.verifyPin)
    .mockRejectedValueOnce(new Error('The store is locked')); // doesn't count as an attempt
  await enter('000000');
  expect(screen.getByText('Failed attempts: 4/5')).toBeOnTheScreen();

  // The clock is faked only now, just before the fifth wrong PIN, so that the lockout starts on
  // it. The three functions left real let pending promises and `act` go on without the clock being
  // advanced.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  await enter('000000');
  expect(alert.mock.lastCall?.[0]).toBe('Too Many Attempts');
  expect(screen.getByRole('button', { name: '1' })).toBeDisabled();
  expect(screen.queryByRole('button', { name: 'Use Biometric' })).toBeNull();
  // 30,000 ms are the 30 seconds that the dialog announces.
  await act(async () => jest.advanceTimersByTime(30_000));
  expect(screen.getByRole('button', { name: '1' })).toBeEnabled();
  jest.useRealTimers();
});

test('the biometric prompt appears once by itself, and a success must be confirmed', async () => {
  // The first prompt fails, so the dialog stays on the keypad and offers the button for another
  // try.
  const biometrics = jest.fn((_prompt: string) => false);
  globalThis.ZUN_FINGERPRINT = biometrics;
  await render(modal({ biometricEnabled: true, purpose: 'export_keys' }));
  await waitFor(() => expect(screen.getByRole('button', { name: 'Use Biometric' })).toBeEnabled());
  expect(biometrics.mock.calls).toEqual([['Authenticate to export private keys']]);

  biometrics.mockReturnValue(true);
  await press('Use Biometric');
  expect(onSuccess).not.toHaveBeenCalled();
  await press('Confirm');
  // `[undefined]` and not `[]`: the action is called with one argument, the missing PIN, which
  // tells the caller that biometrics were used.
  expect(onSuccess.mock.calls).toEqual([[undefined]]);
});

test('an unanswered biometric prompt blocks neither the PIN nor "Cancel", and authorises nothing afterwards', async () => {
  const finger = deferred<boolean>();
  const biometrics = jest.fn(() => finger.promise);
  globalThis.ZUN_FINGERPRINT = biometrics;
  const action = deferred<void>();
  onSuccess.mockReturnValue(action.promise);
  const { rerender } = await render(modal({ biometricEnabled: true }));
  await waitFor(() => expect(biometrics).toHaveBeenCalled());
  // `onCancel` is a mock that hides nothing, so the dialog stays open and the PIN can still be
  // typed after it.
  await press('Cancel');
  expect(onCancel).toHaveBeenCalledTimes(1);
  await enter(PIN);
  // The fingerprint is accepted while the action started by the PIN is running. The success is
  // then cleared when that action ends, or else "Confirm" would appear and could start it a second
  // time.
  await act(async () => finger.resolve(true));
  expect(screen.queryByRole('button')).toBeNull();
  await act(async () => action.resolve());
  expect(screen.queryByRole('button', { name: 'Confirm' })).toBeNull();
  await rerender(modal({ visible: false }));
  expect(onSuccess.mock.calls).toEqual([[PIN]]);
});

test('after a Ledger has failed, the user can try again or cancel', async () => {
  const onLedgerRetry = jest.fn();
  // No `onStop` is given, so there is no button until the stage becomes `error`.
  const ledger = { isProcessing: true, isLedgerFlow: true, onLedgerRetry };
  const { rerender } = await render(modal({ ...ledger, ledgerStatus: 'waiting_for_app' }));
  expect(screen.getByText('Open Algorand App')).toBeOnTheScreen();
  expect(screen.queryByRole('button')).toBeNull();

  await rerender(modal({ ...ledger, ledgerStatus: 'error' }));
  await press('Try Again');
  await press('Cancel');
  expect([onLedgerRetry, onCancel].map((mock) => mock.mock.calls.length)).toEqual([1, 1]);
});

test('if Bluetooth is refused, a dialog leads to the settings, and other failures are reported', async () => {
  const { result } = await renderHook(() => useAuthorisedTask());
  const onFailed = jest.fn();
  // The cause is wrapped in a general error, so the refusal is recognised only if the chain of
  // causes is searched. The task is set in an `act` of its own, because `onSuccess` must be read
  // from the render that already knows the task.
  const fail = async (cause: Error) => {
    const run = () => Promise.reject(new Error('Signing failed', { cause }));
    const task = { title: '', message: '', run, onDone: () => {}, onFailed };
    await act(async () => result.current.authorise(task));
    await act(() => result.current.modal.onSuccess());
  };
  await fail(new BluetoothRefusedError());
  // The third argument of the alert is its list of buttons, and the last one leads to the
  // settings.
  expect(alert.mock.lastCall[2].at(-1).text).toBe('Open Settings');
  expect(onFailed).not.toHaveBeenCalled();
  await fail(new Error('Bluetooth is off'));
  // Still the one alert from the refusal: the second failure goes to `onFailed` alone.
  expect(alert).toHaveBeenCalledTimes(1);
  expect(onFailed).toHaveBeenCalledTimes(1);
});
