import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { bytesToBase64, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';
import { Linking } from 'react-native';

import { person } from '~/devnet/people';
import { deferred } from '~/tests/support/walletFixture';
import { AuthenticationRequiredError } from '@/services/model/errors';
import type { AccountRecord } from '@/services/model/types';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { KeyHolder } from '@/services/model/ownAccount';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import * as signers from '@/services/secure/signers';
import { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';
import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
} from '@/services/transactions/types';
import { unifiedSigner } from '@/services/authorisation/unifiedSigner';
import { authStore } from '@/stores/auth/lockState';
import { UnifiedTransactionAuthModal } from './UnifiedTransactionAuthModal';

jest.mock('@/platform/ledger/ledgerTransports', () => ({ ledgerLinks: { ble: {} } }));

const PIN = '135791';
const account = { id: 'a', address: 'ALICE', label: 'Savings', type: 'standard' } as AccountRecord;
const request: SigningRequest = {
  type: 'zun_transfer',
  account,
  transferParams: { from: 'ALICE', to: 'BOB', amount: 5n, networkId: 'zun-mainnet' },
};

const onComplete = jest.fn();
const onCancel = jest.fn();
/** The started signatures. The tests complete them. */
let signatures: { request: SigningRequest; callbacks: SigningCallbacks }[];
let controller: TransactionAuthController;

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  onComplete.mockReset();
  onCancel.mockReset();
  signatures = [];
  controller = new TransactionAuthController();
  jest
    .spyOn(signers, 'findSigner')
    .mockResolvedValue({ keyLocation: 'phone', keyHolder: account as KeyHolder });
  jest.spyOn(MultiAccountWalletService, 'getAllAccounts').mockResolvedValue([account]);
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockImplementation(async (pin) => pin === PIN);
  jest.spyOn(unifiedSigner, 'signTransaction').mockImplementation((started, callbacks = {}) => {
    signatures.push({ request: started, callbacks });
    return new Promise<SigningResult>(() => {});
  });
});
afterEach(() => {
  jest.restoreAllMocks();
  globalThis.ZUN_FINGERPRINT = undefined;
});
afterAll(() => ledgerTransportService.dispose());

const modal = (props: { visible?: boolean; request?: SigningRequest | null } = {}) => (
  <UnifiedTransactionAuthModal
    visible
    controller={controller}
    request={request}
    onComplete={onComplete}
    onCancel={onCancel}
    {...props}
  />
);
async function open() {
  const view = await render(modal());
  await screen.findByText('Authenticate');
  return view;
}
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
async function enter(digits: string) {
  for (const digit of digits) await press(digit);
}
const goBack = () => fireEvent(screen.root!, 'requestClose'); // the root element is the modal
const report = (event: (callbacks: SigningCallbacks) => void) =>
  act(async () => event(signatures.at(-1)!.callbacks));

test('the right PIN signs once, and the outcome is reported once', async () => {
  await open();
  expect(screen.getByText('Savings')).toBeOnTheScreen();
  await enter(PIN);
  expect(await screen.findByText('Signing Transaction')).toBeOnTheScreen();
  expect(signatures.map((signature) => signature.request.pin)).toEqual([PIN]);
  expect(request.pin).toBeUndefined();

  await report(({ onNetworkSubmit }) => onNetworkSubmit?.());
  expect(screen.getByText('Processing Transaction')).toBeOnTheScreen();
  await goBack(); // too late
  expect(onCancel).not.toHaveBeenCalled();

  await report(({ onNetworkConfirmed, onComplete: end }) => {
    onNetworkConfirmed?.('TXID');
    end?.({ success: true, transactionId: 'TXID' });
  });
  expect(onComplete.mock.calls).toEqual([[true, { success: true, transactionId: 'TXID' }]]);
});

test('a slow network offers a way out, both before and after the transaction was submitted', async () => {
  await open();
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  await enter(PIN);
  const button = (name: string) => screen.queryByRole('button', { name });
  const wait = () => act(async () => jest.advanceTimersByTime(10_000));
  expect(button('Cancel')).toBeNull();
  await wait();
  expect(button('Cancel')).toBeOnTheScreen();

  await report(({ onNetworkSubmit }) => onNetworkSubmit?.());
  expect(button('Cancel')).toBeNull();
  await wait();
  jest.useRealTimers();
  await press('Stop Waiting');
  expect(signatures[0]!.callbacks.signal?.aborted).toBe(true);
  expect(onCancel).not.toHaveBeenCalled();
});

test('if nobody can sign, the dialog closes at once, which iOS can only do without an animation', async () => {
  const cannotSignReason = 'The key is missing on this phone';
  jest.mocked(signers.findSigner).mockResolvedValue({ keyLocation: 'none', cannotSignReason });
  await render(modal());
  expect(onComplete).toHaveBeenCalledWith(false, expect.objectContaining({ success: false }));
  expect(screen.root).not.toHaveProp('animationType');
});

test('while the PIN is checked nothing else starts, and after going back it signs nothing', async () => {
  globalThis.ZUN_FINGERPRINT = () => false;
  await AccountSecureStorage.setBiometricEnabled(true);
  const release = jest
    .spyOn(AccountSecureStorage, 'releaseWithBiometrics')
    .mockRejectedValue(new AuthenticationRequiredError());
  await open();
  await waitFor(() => expect(release).toHaveBeenCalledTimes(1)); // the prompt appears by itself
  const check = deferred<boolean>();
  jest.spyOn(AccountSecureStorage, 'verifyPin').mockReturnValue(check.promise);
  await enter(PIN);
  await press('Use Biometric');
  await press('Delete');
  await press('1');
  expect(release).toHaveBeenCalledTimes(1);
  expect(AccountSecureStorage.verifyPin).toHaveBeenCalledTimes(1);

  await goBack();
  expect(onCancel).toHaveBeenCalledTimes(1);
  await act(async () => check.resolve(true));
  expect(signatures).toEqual([]);
});

test('wrong PINs are counted, and the fifth disables the keypad for 30 seconds', async () => {
  await open();
  await enter('000000');
  expect(screen.getByText('Incorrect PIN. 4 attempts remaining.')).toBeOnTheScreen();
  for (let i = 0; i < 3; i++) await enter('000000');
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  await enter('000000');
  expect(screen.getByText('Too many attempts. Try again in 30 seconds.')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: '1' })).toBeDisabled();
  await act(async () => jest.advanceTimersByTime(30_000));
  jest.useRealTimers();
  await enter(PIN);
  expect(signatures).toHaveLength(1);
});

test('a failure before submission is shown above an empty keypad, to try again', async () => {
  await open();
  await enter(PIN);
  const error = new Error('The network is unreachable');
  await report(({ onComplete: end }) => end?.({ success: false, error }));
  expect(screen.getByText('The network is unreachable')).toBeOnTheScreen();
  expect(screen.getByLabelText('0 of 6 digits entered')).toBeOnTheScreen();
  expect(onComplete).not.toHaveBeenCalled();
  await enter(PIN);
  expect(signatures).toHaveLength(2);
});

test("what a node refuses is a failure, whatever its words, and not the user's own rejection", async () => {
  await open();
  await enter(PIN);
  const error = new Error('Transaction failed: rejected by ApprovalProgram, cancelled');
  let isCalledRejected: boolean | undefined;
  onComplete.mockImplementation(() => {
    isCalledRejected = screen.queryByText(/^You rejected/) !== null;
  });
  await report(({ onNetworkSubmit, onComplete: end }) => {
    onNetworkSubmit?.();
    end?.({ success: false, error });
  });
  expect(onComplete.mock.calls).toEqual([[false, { success: false, error }]]);
  expect(isCalledRejected).toBe(false); // not even until the modal is closed
  expect(controller.getState().state).toBe('idle');
});

test('biometrics sign without a PIN, but not for a flow that was hidden meanwhile', async () => {
  globalThis.ZUN_FINGERPRINT = () => true;
  await AccountSecureStorage.setBiometricEnabled(true);
  const answers = [deferred<void>(), deferred<void>()];
  const release = jest.spyOn(AccountSecureStorage, 'releaseWithBiometrics');
  answers.forEach(({ promise }) => release.mockReturnValueOnce(promise));
  const { rerender } = await open();
  await rerender(modal({ visible: false, request: null }));
  await rerender(modal());
  await waitFor(() => expect(release).toHaveBeenCalledTimes(2));
  await act(async () => answers[0]!.resolve());
  expect(signatures).toEqual([]);
  await act(async () => answers[1]!.resolve());
  expect(signatures.map((signature) => signature.request.pin)).toEqual([undefined]);
});

test('the biometric prompt waits until the app is unlocked: the user would not see what is signed', async () => {
  globalThis.ZUN_FINGERPRINT = () => true;
  await AccountSecureStorage.setBiometricEnabled(true);
  const release = jest.spyOn(AccountSecureStorage, 'releaseWithBiometrics').mockResolvedValue();
  authStore.setState({ isLocked: true });
  await render(modal());
  await waitFor(() => expect(controller.getState().biometricAvailable).toBe(true));
  expect(release).not.toHaveBeenCalled();
  await act(async () => authStore.setState({ isLocked: false }));
  expect(release).toHaveBeenCalledTimes(1);
});

test('digits typed before the app was locked are cleared', async () => {
  await open();
  await enter('13');
  await act(async () => authStore.setState({ isLocked: true }));
  await act(async () => authStore.setState({ isLocked: false }));
  expect(screen.getByLabelText('0 of 6 digits entered')).toBeOnTheScreen();
  await enter(PIN);
  expect(signatures).toHaveLength(1);
});

test('there is no biometric prompt while the setting is off', async () => {
  globalThis.ZUN_FINGERPRINT = () => true;
  await AccountSecureStorage.setBiometricEnabled(false);
  const release = jest.spyOn(AccountSecureStorage, 'releaseWithBiometrics');
  await open();
  expect(screen.queryByRole('button', { name: 'Use Biometric' })).toBeNull();
  expect(release).not.toHaveBeenCalled();
});

test('the response to another request is reported as the wrong QR code, and then as a failure', async () => {
  jest.mocked(unifiedSigner.signTransaction).mockRestore();
  jest
    .mocked(signers.findSigner)
    .mockResolvedValue({ keyLocation: 'remote', keyHolder: account as KeyHolder });
  const { address } = person('alice');
  const suggestedParams = { fee: 0, minFee: 1000, firstValid: 1, lastValid: 9 };
  const payment = { sender: address, receiver: address, amount: 0, suggestedParams };
  const txn = bytesToBase64(makePaymentTxnWithSuggestedParamsFromObject(payment).toByte());
  const walletConnectParams = { transactions: [{ txn }], accountAddress: address };
  await render(modal({ request: { type: 'batch_transaction', account, walletConnectParams } }));
  await waitFor(() => expect(controller.getRemoteSignerRequest()).not.toBeNull());
  await act(() =>
    controller.processRemoteSignerResponse({ v: 1, t: 'res', id: 'other', ts: 0, ok: true }),
  );
  expect(screen.getByText('Wrong QR Code')).toBeOnTheScreen();
  expect(onComplete).not.toHaveBeenCalled();
  await press('Close');
  expect(onComplete.mock.calls).toEqual([[false, { success: false, error: expect.any(Error) }]]);
});

test('while a Ledger is being connected, the reason why that fails is shown', async () => {
  const keyHolder = { ...account, type: 'ledger' } as KeyHolder;
  jest.mocked(signers.findSigner).mockResolvedValue({ keyLocation: 'ledger', keyHolder });
  const prepare = jest.spyOn(SecureKeyManager, 'ensureLedgerDeviceReady');
  prepare.mockReturnValue(new Promise(() => {}));
  await render(modal());
  await waitFor(() => expect(prepare).toHaveBeenCalled());
  const report = prepare.mock.lastCall![1]!.onLedgerStage!;
  await act(async () => report({ status: 'connecting' }));
  expect(screen.getByText(/^Connecting to your Ledger device/)).toBeOnTheScreen();
  await act(async () => report({ status: 'connecting', text: 'Bluetooth is off.' }));
  expect(screen.getByText('Bluetooth is off.')).toBeOnTheScreen();
});

test('if Bluetooth is refused, the Ledger’s card leads to the settings, but not after other failures', async () => {
  const { ledgerLinks } = jest.requireMock('@/platform/ledger/ledgerTransports');
  const openSettings = jest.spyOn(Linking, 'openSettings').mockResolvedValue();
  const keyHolder = { ...account, type: 'ledger', deviceId: 'nano' } as KeyHolder;
  jest.mocked(signers.findSigner).mockResolvedValue({ keyLocation: 'ledger', keyHolder });
  ledgerLinks.ble.authorise = async () => false;
  await render(modal());
  expect(await screen.findByText(/^Bluetooth permissions are required/)).toBeOnTheScreen();
  await press('Open Settings');
  expect(openSettings).toHaveBeenCalledTimes(1);

  ledgerLinks.ble = { authorise: async () => true, isSupported: async () => false };
  await press('Try Again');
  expect(await screen.findByText(/^Bluetooth transport is not supported/)).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: 'Open Settings' })).toBeNull();
});

test('the keypad does not wait for a slow node', async () => {
  jest.spyOn(signers, 'findSigner').mockReturnValue(new Promise(() => {}));
  await render(modal());
  expect(await screen.findByText('Authenticate')).toBeOnTheScreen();
});
