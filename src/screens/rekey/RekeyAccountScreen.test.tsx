import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { bytesToBase64, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';
import type { ComponentProps } from 'react';
import { Alert } from 'react-native';

import { person } from '~/devnet/people';
import { journalEntry } from '~/tests/support/journalEntry';
import {
  mockBalances,
  balanceOf,
  createWatchWallet,
  deferred,
} from '~/tests/support/walletFixture';
import type { UnifiedTransactionAuthModalProps } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { secureStorage } from '@/platform/adapters';
import type { AirgapVerificationFlow } from '@/components/airgap/AirgapVerificationFlow';
import type { LedgerConnectionModal } from '@/components/ledger/LedgerConnectionModal';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { secretKeyOf } from '@/services/keyStore/records/accountStore';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import { BluetoothRefusedError } from '@/services/model/errors';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { nameWithAddress } from '@/services/network/names/accountName';
import { NetworkService } from '@/services/network/NetworkService';
import { toSendRequest } from '@/services/transactions/requests';
import { journal } from '@/services/transactions/send/journal/journal';
import { isSent, type SendOutcome } from '@/services/transactions/send/tell/outcome';
import { toSigningResult } from '@/services/transactions/send/sendOnce';
import { useWalletStore } from '@/stores/walletStore';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import type { RouteParamList } from '@/navigation/routes';
import { RekeyAccountScreen } from './RekeyAccountScreen';

/** The props of three components that are replaced here, as they have end-to-end tests of their own. */
let modal: UnifiedTransactionAuthModalProps;
let verificationFlow: ComponentProps<typeof AirgapVerificationFlow> | undefined;
let ledgerSheet: ComponentProps<typeof LedgerConnectionModal>;
jest.mock('@/components/signing/transaction/UnifiedTransactionAuthModal', () => ({
  UnifiedTransactionAuthModal: (props: typeof modal) => void (modal = props),
}));
jest.mock('@/components/airgap/AirgapVerificationFlow', () => ({
  AirgapVerificationFlow: (props: typeof verificationFlow) => void (verificationFlow = props),
}));
jest.mock('@/components/ledger/LedgerConnectionModal', () => ({
  LedgerConnectionModal: (props: typeof ledgerSheet) => void (ledgerSheet = props),
}));

const Stack = createNativeStackNavigator<RouteParamList>();
const alert = jest.spyOn(Alert, 'alert');
let watched: AccountRecord, own: AccountRecord, spare: AccountRecord, onSigner: AccountRecord;
/** Auth addresses by network and address. */
let rekeyed: Partial<Record<NetworkId, Record<string, string>>>;

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  alert.mockReset();
  verificationFlow = undefined;
  rekeyed = {};
  const infoOf = (address: string, networkId: NetworkId) => {
    const authAddress = rekeyed[networkId]?.[address];
    return { isRekeyed: !!authAddress, authAddress };
  };
  mockBalances((...at) => ({ ...balanceOf(at[0], 5_000_000n), rekeyInfo: infoOf(...at) }));
  jest.spyOn(NetworkService.prototype, 'getAccountRekeyInfo').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    return infoOf(address, this.getCurrentNetworkId());
  });
  watched = (await createWatchWallet(1)).accounts[0]!;
  const add = (label: string) =>
    Accounts.importStandardAccount({ mnemonic: person(label).mnemonic, label });
  [own, spare] = [await add('Own'), await add('Spare')];
  const device = { publicKey: '', signerDeviceId: 'signer', signerDeviceName: 'Old phone' };
  onSigner = await Accounts.addRemoteSignerAccount({ address: person('far').address, ...device });
});

function answerOnAlgorand(answer: () => Promise<{ amount: bigint }>) {
  const read = jest.mocked(NetworkService.prototype.getNodeAccount);
  const answerOnZun = read.getMockImplementation()!;
  read.mockImplementation(async function (this: NetworkService, address) {
    const account = await answerOnZun.call(this, address);
    const isAlgorand = this.getCurrentNetworkId() === 'algorand-mainnet';
    return isAlgorand ? { ...account, ...(await answer()) } : account;
  });
}

async function open({ id }: AccountRecord) {
  await useWalletStore.getState().refresh();
  await render(
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen
          name="RekeyAccount"
          component={RekeyAccountScreen}
          initialParams={{ accountId: id }}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );
}
const REVERSAL = 'Remove Rekey (Return to Self)';
const button = (name: string) => screen.getByRole('button', { name });
const choose = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('radio', { name }));
async function press(name: string) {
  await waitFor(() => expect(button(name)).toBeEnabled());
  await fireEvent.press(button(name));
}
const confirmDialog = () => act(async () => alert.mock.lastCall![2]!.at(-1)!.onPress!());
async function completeWith(outcome: SendOutcome) {
  alert.mockReset();
  await act(async () => modal.onComplete(isSent(outcome), toSigningResult(outcome)));
  await waitFor(() => expect(alert).toHaveBeenCalled());
  return alert.mock.lastCall!.slice(0, 2);
}

test('an account whose key is missing can neither sign for others nor for itself again', async () => {
  rekeyed = { 'zun-mainnet': { [own.address]: onSigner.address } };
  for (const { id } of [own, spare]) await secureStorage.deleteItem(secretKeyOf(id));
  await open(own);
  await choose(/^Spare/);
  expect(await screen.findByText(/^The key of Spare is missing/)).toBeOnTheScreen();
  expect(button('Rekey Account')).toBeDisabled();
  await choose(REVERSAL);
  expect(await screen.findByText(/^The key of Own is missing/)).toBeOnTheScreen();
  expect(button('Remove Rekey')).toBeDisabled();
});

test('an account whose key can’t be decrypted can’t be the target', async () => {
  const key = secretKeyOf(spare.id);
  const record = JSON.parse((await secureStorage.getItem(key))!);
  await secureStorage.setItem(key, JSON.stringify({ ...record, encryptedPrivateKey: 'damaged' }));
  await open(own);
  await choose(/^Spare/);
  expect(await screen.findByText(/^The key of Spare could not be opened/)).toBeOnTheScreen();
  expect(button('Rekey Account')).toBeDisabled();
});

test('after a tunnel the form checks the account and the chosen target by itself, and the choice stays', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  rekeyed = { 'zun-mainnet': { [own.address]: onSigner.address } };
  const read = jest.mocked(NetworkService.prototype.getNodeAccount);
  const answer = read.getMockImplementation()!;
  read.mockRejectedValue(new RequestFailure('noConnection'));
  await open(own);
  await choose(/^Spare/);
  await screen.findByText('Failed to validate transaction requirements');
  expect(screen.getByText('The rekey status could not be checked.')).toBeOnTheScreen();
  read.mockImplementation(answer);
  const recovered = { timeout: 25_000 };
  await screen.findByText(/^Currently rekeyed to: /, {}, recovered);
  await screen.findByText('Ready to proceed with rekey', {}, recovered);
  expect(screen.getByRole('radio', { name: /^Spare/ })).toBeChecked();
  jest.useRealTimers();
});

test('a rekey can be reversed even if the auth account is rekeyed itself, and only on its own network', async () => {
  rekeyed = { 'zun-mainnet': { [own.address]: spare.address, [spare.address]: onSigner.address } };
  await open(own);
  await act(() => useWalletStore.getState().loadAccountBalance(spare.id, true));
  expect(await Accounts.getAccount(spare.id)).toMatchObject({ type: 'rekeyed' });
  await choose(REVERSAL);
  expect(await screen.findByText('Ready to remove rekey')).toBeOnTheScreen();
  await choose('Algorand');
  await waitFor(() => expect(screen.queryByRole('radio', { name: REVERSAL })).toBeNull());
  expect(button('Rekey Account')).toBeDisabled();
});

test('a rekey to a stranger’s account can’t be reversed', async () => {
  rekeyed = { 'zun-mainnet': { [own.address]: person('mallory').address } };
  await open(own);
  await choose(REVERSAL);
  expect(alert.mock.lastCall![0]).toBe('Cannot Remove Rekey');
  expect(screen.getByRole('radio', { name: REVERSAL })).not.toBeChecked();
});

test('a rekey to a signer phone requires a verification, and a new one after another target was selected', async () => {
  await open(own);
  await choose('Rekey to Airgap Signer');
  await press('Verify Airgap Signer');
  await act(async () => verificationFlow!.onVerificationFailure('No'));
  await press('Verify Airgap Signer');
  await act(async () => verificationFlow!.onVerificationSuccess());
  await choose('Algorand');
  await press('Rekey to Airgap Signer');
  await confirmDialog();
  expect(modal.request?.rekeyParams).toMatchObject({
    rekeyToAddress: onSigner.address,
    networkId: 'algorand-mainnet',
  });
  await act(async () => modal.onCancel());
  await choose(new RegExp(onSigner.address.slice(0, 6)));
  expect(button('Verify Airgap Signer')).toBeOnTheScreen();
});

test('reversing a rekey requires the verification, too, if the account’s own key is on a signer phone', async () => {
  rekeyed = { 'zun-mainnet': { [onSigner.address]: own.address } };
  await open(onSigner);
  await choose(REVERSAL);
  await press('Verify Airgap Signer');
  expect(verificationFlow?.targetAccount.address).toBe(onSigner.address);
});

const device = { id: '1:2', name: 'Nano', type: 'usb', connected: true, lastSeen: '' } as const;
const addLedgerAccount = () =>
  Accounts.importLedgerAccount(
    { deviceId: device.id, derivationIndex: 3 },
    { address: person('cold').address, publicKey: '', derivationIndex: 3, derivationPath: '' },
  );

test('a rekey to a Ledger requires that the device has the key', async () => {
  jest.spyOn(ledgerTransportService, 'getDevices').mockReturnValue([device]);
  jest.spyOn(ledgerTransportService, 'getConnectedDevice').mockReturnValue(device);
  jest.spyOn(ledgerAlgorandService, 'verifyApp').mockResolvedValue({ name: '', version: '' });
  const show = jest.spyOn(ledgerAlgorandService, 'requireKey').mockRejectedValue(Error('Reset'));
  const { address } = await addLedgerAccount();
  await open(own);
  await choose('Rekey to Ledger Device');
  await press('Rekey to Ledger');
  await waitFor(() => expect(alert.mock.lastCall?.[1]).toBe('Reset'));
  expect(show).toHaveBeenCalledWith(address, 3);
  show.mockRejectedValue(new BluetoothRefusedError());
  await press('Rekey to Ledger');
  await waitFor(() => expect(alert.mock.lastCall?.[2]?.at(-1)?.text).toBe('Open Settings'));
  show.mockResolvedValue();
  await press('Rekey to Ledger');
  await waitFor(() => expect(alert.mock.lastCall?.[0]).toBe('Confirm Rekey Operation'));
});

test('a Ledger that has to sign can be connected on the page, and the search for it closes nothing', async () => {
  const events = new Map<string, () => void>();
  jest
    .spyOn(ledgerTransportService, 'on')
    .mockImplementation((event, listener) => (events.set(event, listener as () => void), () => {}));
  const getConnected = jest.spyOn(ledgerTransportService, 'getConnectedDevice');
  getConnected.mockReturnValue(device);
  rekeyed = { 'zun-mainnet': { [own.address]: (await addLedgerAccount()).address } };
  getConnected.mockReturnValue(null);
  const getDevices = jest.spyOn(ledgerTransportService, 'getDevices').mockReturnValue([]);
  await open(own);
  await choose(REVERSAL);
  await press('Connect Ledger');
  getDevices.mockReturnValue([device]);
  await act(async () => events.get('deviceDiscovered')!());
  expect(await screen.findByText('Ready to remove rekey')).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: 'Connect Ledger' })).toBeNull();
  expect(ledgerSheet.visible).toBe(true);
});

test.each([
  ['Zun Network', 'confirmed', 'Rekey Successful', 'rekeyed'],
  ['Zun Network', 'pending', 'Not Confirmed Yet', 'standard'],
  ['Algorand', 'confirmed', 'Rekey Successful', 'standard'],
] as const)(
  'a rekey on %s that is %s shows "%s" and leaves a %s account',
  async (name, status, title, type) => {
    await open(own);
    await choose(name);
    await choose(/^Spare/);
    await press('Rekey Account');
    expect(alert.mock.lastCall![1]).toContain(`Network: ${name}`);
    await confirmDialog();
    expect((await completeWith({ status, transactionId: 'ID' }))[0]).toBe(title);
    expect(await Accounts.getAccount(own.id)).toMatchObject({ type });
  },
);

test.each<[string, () => void, expected: string | RegExp]>([
  ['signs with the old key', () => {}, /On Algorand, the key of Own \(.*\) still signs for this/],
  [
    'signs with the new key',
    () => (rekeyed['algorand-mainnet'] = { [own.address]: spare.address }),
    '',
  ],
  ['has no coins', () => answerOnAlgorand(async () => ({ amount: 0n })), ''],
  ['is down', () => answerOnAlgorand(() => Promise.reject()), /^Algorand did not answer\./],
])(
  'after a rekey, whose key may be stolen learns who signs on the other network (it %s)',
  async (_, prepare, expected) => {
    prepare();
    await open(own);
    await choose(/^Spare/);
    await press('Rekey Account');
    await confirmDialog();
    const [, message] = await completeWith({ status: 'confirmed', transactionId: 'ID' });
    const [done, ...others] = String(message).split('\n\n');
    expect(done).toBe('Account has been rekeyed successfully!');
    expect(others.slice(0, -1).join()).toEqual(expected && expect.stringMatching(expected));
  },
);

test('after the confirmation, no other rekey can be started until this one can be authorised', async () => {
  await open(own);
  await choose(/^Spare/);
  await press('Rekey Account');
  const node = deferred<never>();
  jest.spyOn(NetworkService.prototype, 'getNodeAccount').mockReturnValue(node.promise);
  await confirmDialog();
  expect(button('Rekey Account')).toBeDisabled();
  await act(async () => node.reject(new Error('No connection')));
  expect(modal.request?.rekeyParams?.rekeyToAddress).toBe(spare.address);
  expect(button('Rekey Account')).toBeEnabled();
});

test('after an unknown outcome, "Try Again" finishes the rekey without signing again', async () => {
  await open(own);
  await choose(/^Spare/);
  await press('Rekey Account');
  await confirmDialog();
  await waitFor(() => expect(modal.request).toBeTruthy());
  const { key } = toSendRequest(modal.request!)!;
  await journal.add(journalEntry({ key, address: own.address, status: 'confirmed' }));
  await completeWith({ status: 'unknown', transactionId: 'ID' });
  await confirmDialog(); // "Try Again"
  await waitFor(() => expect(alert.mock.lastCall![0]).toBe('Rekey Sent!'));
  expect(modal.visible).toBe(false);
});

test('an unclear rekey is shown in the form, and can be reversed there', async () => {
  // Nobody can tell what has become of it
  jest.spyOn(NetworkService.prototype, 'getAlgodClient').mockImplementation(() => {
    throw new Error('No answer');
  });
  await open(own);
  await choose(/^Spare/);
  await press('Rekey Account');
  await confirmDialog();
  const { address } = own;
  const rekeying = makePaymentTxnWithSuggestedParamsFromObject({
    sender: address,
    receiver: address,
    amount: 0,
    rekeyTo: spare.address,
    suggestedParams: { fee: 1000, minFee: 1000, firstValid: 1, lastValid: 500 },
  });
  const signed = [bytesToBase64(rekeying.signTxn(person('Own').secretKey))];
  await journal.add(journalEntry({ address, signed }));
  await completeWith({ status: 'unknown', transactionId: 'ID' });
  expect(await screen.findByText(/^May still be rekeyed to /)).toBeOnTheScreen();
  expect(await screen.findByRole('radio', { name: REVERSAL })).toBeOnTheScreen();
  await choose('Algorand');
  await waitFor(() => expect(screen.queryByText(/^May still be rekeyed to /)).toBeNull());
});

test('if an earlier rekey arrives before this one, the user learns whose key signs now', async () => {
  await open(own);
  await choose(/^Spare/);
  await press('Rekey Account');
  await confirmDialog();
  rekeyed = { 'zun-mainnet': { [own.address]: onSigner.address } };
  const refusal = `should have been authorized by ${onSigner.address} but was not`;
  const [, message] = await completeWith({ status: 'refused', transactionId: 'ID', refusal });
  const signer = `the key of ${nameWithAddress(onSigner)} signs for Own now`;
  expect(message).toContain(`Nothing was sent.\n\nOn Zun Network, ${signer}`);
});

test.each([
  ['pending', 'Not Confirmed Yet', 'rekeyed'],
  ['confirmed', 'Rekey Removed', 'watch'],
] as const)(
  'an account can be given back to a key that is elsewhere (%s), and is then only watched',
  async (status, title, type) => {
    rekeyed = { 'zun-mainnet': { [watched.address]: own.address } };
    await open(watched);
    await act(() => useWalletStore.getState().loadAccountBalance(watched.id, true));
    await choose(REVERSAL);
    await press('Remove Rekey');
    expect(alert.mock.lastCall![1]).toContain('This wallet does not have that key');
    expect(alert.mock.lastCall![1]).not.toContain('You will regain');
    await confirmDialog();
    expect((await completeWith({ status, transactionId: 'ID' }))[0]).toBe(title);
    expect(await Accounts.getAccount(watched.id)).toMatchObject({ type });
  },
);

test('a reversal that fails because of the fee names the coin of the selected network', async () => {
  rekeyed = { 'algorand-mainnet': { [own.address]: spare.address } };
  await open(own);
  await choose('Algorand');
  await choose(REVERSAL);
  await press('Remove Rekey');
  await confirmDialog();
  expect(
    await completeWith({ status: 'refused', transactionId: 'ID', refusal: 'insufficient funds' }),
  ).toEqual(['Remove Rekey Failed', expect.stringContaining('a small amount of ALGO')]);
});
