import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { openURL } from 'expo-linking';

import { type Devnet, startDevnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { ledgerAccount } from '~/devnet/ledger/algorandApp';
import { people } from '~/devnet/seed/inhabitants';

const PIN = '123456';

jest.mock('../../src/platform/ledger/ledgerTransports', () => ({
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- a mock's factory can't use imports
  ledgerLinks: { usb: require('../../src/platform/ledger/devnetLink').devnetLink },
}));

const press = async (name: string) =>
  fireEvent.press((await screen.findAllByRole('button', { name, disabled: false })).at(-1)!);

let devnet: Devnet;
const control = (method: string, fault?: Fault) =>
  fetch(`${devnet.url}/control/faults`, { method, body: JSON.stringify(fault) });

beforeAll(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  devnet = await startDevnet();
  globalThis.ZUN_DEVNET = devnet.url;
});
afterAll(() => devnet.close());

async function openWalletWithLedger() {
  await import('../../src/platform/runtime/polyfills');
  const { setUpPin } = await import('../../src/services/accounts/pinSetup');
  const { ledgerTransportService: transport } =
    await import('../../src/services/ledger/transport/transportService');
  const { DEVNET_LEDGER: deviceId } = await import('../../src/platform/ledger/devnetLink');
  const { MultiAccountWalletService } =
    await import('../../src/services/accounts/MultiAccountWalletService');
  await setUpPin(PIN);
  await transport.initialize();
  await transport.waitForDevice(deviceId);
  await transport.connect(deviceId);
  await MultiAccountWalletService.importLedgerAccount({ deviceId, derivationIndex: 0 });
  (await import('../../src/app/compose')).compose();
  const { App } = await import('../../src/app/App');
  await render(<App />);
  for (const digit of PIN) await press(digit);
}

async function approveOnLedger() {
  while (!devnet.world.ledger.hasPrompt) await act(() => new Promise(setImmediate));
  await act(async () => devnet.world.ledger.decide(true));
}

test('a network error is not reported as a rejection on the Ledger, and the payment can be retried', async () => {
  const { ledger } = devnet.world.chains.zun;
  const before = ledger.balance(people.dave.address);
  await openURL(`zun://${people.dave.address}?amount=250000`);
  await openWalletWithLedger();
  await screen.findByText(/^Total: 0.251/);
  await press('Send Transaction');
  await screen.findByRole('button', { name: 'Confirm & Send' });
  await control('POST', { path: '/zun/algod/*', kind: 'dropped' });
  await press('Confirm & Send');
  await screen.findByText('Not Signed Yet');
  screen.getByText(/^The network cannot be reached/);

  await control('DELETE');
  await control('POST', { path: '/zun/algod/v2/transactions', kind: 'truncated', times: 1 });
  await press('Try Again');
  await approveOnLedger();
  await screen.findByText('Transaction Sent!');
  expect(ledger.balance(people.dave.address) - before).toBe(250_000n);
  expect(ledger.balance(ledgerAccount(0).address)).toBeGreaterThan(0n);
}, 400_000);
