import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { decodeSignedTransaction } from 'algosdk';
import { getLinkingURL, openURL } from 'expo-linking';
import { AppState, type AppStateStatus } from 'react-native';

import { transaction } from '~/devnet/actions';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { people } from '~/devnet/seed/inhabitants';
import { type DApp, startDApp } from '~/devnet/walletconnect/dApps';
import { storage } from '@/platform/adapters';

const PIN = '123456';

const press = async (name: string) =>
  fireEvent.press((await screen.findAllByRole('button', { name, disabled: false })).at(-1)!);
const fill = async (label: string | RegExp, text: string) =>
  fireEvent.changeText(await screen.findByLabelText(label), text);

async function typePin() {
  for (const digit of PIN) await press(digit);
}

/** Leaves the app for longer than the auto-lock timeout. */
async function leaveUntilLocked() {
  const emitAppState = (state: AppStateStatus) =>
    act(async () => {
      for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
        if (event === 'change') listener(state);
    });
  await emitAppState('background');
  const clock = jest.spyOn(Date, 'now');
  clock.mockImplementation(() => new Date().getTime() + 2 * 60_000);
  await emitAppState('active');
  clock.mockRestore();
}

/** The node accepts the next payment, but its response is incomplete or lost. */
const breakNextResponse = (kind: 'truncated' | 'responseLost') =>
  fetch(`${devnet.url}/control/faults`, {
    method: 'POST',
    body: JSON.stringify({ path: '/zun/algod/v2/transactions', method: 'POST', kind, times: 1 }),
  });

/** Deletes the wallet and, given a phrase, creates one with this account. */
async function setUpWallet(mnemonic?: string) {
  const { AccountSecureStorage } = await import('../../src/services/keyStore/AccountSecureStorage');
  const { MultiAccountWalletService: accounts } =
    await import('../../src/services/accounts/MultiAccountWalletService');
  await AccountSecureStorage.clearAll();
  await accounts.clearAllWallets();
  if (!mnemonic) return;
  await AccountSecureStorage.storePin(PIN);
  await accounts.importStandardAccount({ type: 'standard', mnemonic, label: 'Alice' });
}

async function openApp() {
  (await import('../../src/app/compose')).compose();
  const { App } = await import('../../src/app/App');
  await render(<App />);
}

/** Connects Alice's account to a new dApp. */
async function connect(version: 1 | 2): Promise<DApp> {
  const dApp = await startDApp(version, devnet.url);
  await act(() => openURL(dApp.link));
  await screen.findByText('Networks: Zun Network, Algorand Mainnet');
  await press('Connect');
  await waitFor(() => expect(screen.queryByText('Connect to dApp')).toBeNull());
  expect(await dApp.approval).toEqual([people.alice.address]);
  return dApp;
}

let devnet: Devnet;

beforeAll(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  globalThis.ZUN_DEVNET = devnet.url;
  // Phones lack the browser's other crypto functions, and libraries detect a phone by the navigator
  const getRandomValues = crypto.getRandomValues.bind(crypto);
  Object.defineProperty(globalThis, 'crypto', { value: { getRandomValues } });
  Object.defineProperty(globalThis, 'navigator', { value: { product: 'ReactNative' } });
  await import('../../src/platform/runtime/polyfills');
});

afterAll(() => devnet.close());

test('a new user imports a phrase and sends a payment, and the app locks and unlocks', async () => {
  const getBalance = () => devnet.world.chains.zun.ledger.balance(people.dave.address);
  const before = getBalance();
  await setUpWallet();
  await openApp();

  await press('Import Account');
  await fill('Word 1', people.alice.mnemonic);
  await press('Import Account');
  await fill('Create 6-digit PIN', PIN);
  await fill('Confirm PIN', PIN);
  await press('Complete Setup');

  await press('Send');
  await fill('Recipient Address or Name', people.dave.address);
  await fill(/^Amount/, '1.5');
  await screen.findByText(/^Total: 1.501/);
  await press('Send Transaction');
  await press('Confirm & Send');
  await breakNextResponse('truncated');
  await typePin();
  await screen.findByText('Transaction Sent!');
  expect(getBalance() - before).toBe(1_500_000n);

  await leaveUntilLocked();
  await waitFor(() => expect(screen.queryByText('Transaction Sent!')).toBeNull());
  await typePin();
  await screen.findByText('Transaction Sent!');
}, 400_000);

test('a payment link opens the app and waits for the PIN; another one opens in the running app', async () => {
  const daves = () => devnet.world.chains.zun.ledger.balance(people.dave.address);
  const before = daves();
  await setUpWallet(people.alice.mnemonic);
  await openURL(`zun://${people.dave.address}?amount=250000&note=100%25`);
  jest.spyOn(storage, 'getItem').mockRejectedValueOnce(new Error('The phone has just started'));
  await openApp();

  await waitFor(() => expect(getLinkingURL()).toBeNull());
  expect(screen.queryByText('Send Transaction', { includeHiddenElements: true })).toBeNull();
  await typePin();
  await screen.findByDisplayValue('100%');
  await screen.findByText(/^Total: 0.251/);
  await press('Send Transaction');
  await press('Confirm & Send');
  await breakNextResponse('responseLost');
  await typePin();
  await screen.findByText('Transaction Sent!');
  expect(daves() - before).toBe(250_000n);

  await act(() => openURL(`zun://${people.alice.address}?type=keyreg`));
  await screen.findByRole('button', { name: 'Go Offline', disabled: false });
}, 400_000);

test('dApps of both versions connect and get a signature', async () => {
  const { zun } = devnet.world.chains;
  await setUpWallet(people.alice.mnemonic);
  await openApp();
  await typePin();

  for (const version of [1, 2] as const) {
    const dApp = await connect(version);
    const before = zun.ledger.balance(people.dave.address);
    const payment = transaction(zun, {
      type: 'pay',
      sender: people.alice.address,
      paymentParams: { receiver: people.dave.address, amount: version },
    } as never);
    const txn = Buffer.from(payment.toByte()).toString('base64');
    const answer = dApp.request('algo_signTxn', [[{ txn }]]);
    await press('Sign');
    await typePin();
    await waitFor(() => expect(screen.queryByText('WalletConnect Request')).toBeNull());
    const [signed] = (await answer) as [string];
    zun.submit([decodeSignedTransaction(Buffer.from(signed, 'base64'))]);
    expect(zun.ledger.balance(people.dave.address) - before).toBe(BigInt(version));
    await dApp.close();
  }
}, 400_000);

test('at start-up, dApp connections of accounts that no longer exist are ended', async () => {
  await setUpWallet(people.alice.mnemonic);
  await openApp();
  await typePin();
  const dApps = [await connect(1), await connect(2)];
  await setUpWallet();
  await openApp();
  await act(() => Promise.all(dApps.map((dApp) => dApp.ended)));
  await Promise.all(dApps.map((dApp) => dApp.close()));
}, 400_000);
