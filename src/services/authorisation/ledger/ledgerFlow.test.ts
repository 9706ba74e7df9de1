import { makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import { ledgerAccount } from '~/devnet/ledger/algorandApp';
import { person } from '~/devnet/people';
import { ledgerOnDevnet } from '~/tests/support/ledgerOnDevnet';
import type { AccountRecord, LedgerAccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';

const { services, device, waitForPrompt, running, injectFault } = ledgerOnDevnet();
const from = ledgerAccount(0).address;
const to = person('bob').address;

let account: AccountRecord;
let controller: TransactionAuthController;
/** The state and the Ledger status after each change. */
let phases: string[];

beforeAll(async () => {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { transport, deviceId } = services;
  await transport.waitForDevice(deviceId);
  await transport.connect(deviceId);
  account = await MultiAccountWalletService.importLedgerAccount({ deviceId, derivationIndex: 0 });
});
beforeEach(async () => {
  const module = await import('@/services/authorisation/TransactionAuthController');
  controller = new module.TransactionAuthController();
  phases = [];
  controller.subscribe(({ state, ledgerStatus }) => {
    const phase = `${state} ${ledgerStatus}`;
    if (phases.at(-1) !== phase) phases.push(phase);
  });
});
afterEach(() => controller.cleanup());

let amount = 1000n;
function pay(networkId: NetworkId = 'zun-mainnet', sender = from) {
  const transferParams = { from: sender, to, amount: amount++, networkId };
  void controller.initializeSigningFlow({ type: 'zun_transfer', account, transferParams });
}

function until(isReached: (state: TransactionAuthState) => boolean) {
  return new Promise<TransactionAuthState>((resolve) => {
    const check = (state: TransactionAuthState) => isReached(state) && resolve(state);
    controller.subscribe(check);
    check(controller.getState());
  });
}
const status = (name: string) => until(({ ledgerStatus }) => ledgerStatus === name);
const outcome = () => until(({ state }) => state === 'completed' || state === 'error');

const sent = (id = '') => {
  const { zun, algorand } = running.devnet.world.chains;
  return (zun.history.byId.get(id) ?? algorand.history.byId.get(id))?.txn.payment?.amount;
};

test.each(['zun-mainnet', 'algorand-mainnet'] as const)('a payment on %s', async (networkId) => {
  pay(networkId);
  await waitForPrompt();
  expect(controller.getState().ledgerFields[0]).toEqual({ label: 'Receiver', value: to });
  device().decide(true);
  const { result } = await outcome();
  expect(sent(result?.transactionId)).toBe(amount - 1n);
  expect(phases).toEqual([
    'idle idle',
    'authenticating idle',
    'authenticating ready',
    'signing ready',
    'signing waiting_confirmation',
    'processing waiting_confirmation',
    'completed ready',
  ]);
});

test('rejecting a transaction on the device cancels the flow', async () => {
  pay();
  await waitForPrompt();
  device().decide(false);
  const { error } = await outcome();
  expect(error).toMatchObject({ name: 'SigningCancelledError' });
  expect(device().hasPrompt).toBe(false);
});

test('a rejection by the node does not count as cancelled by the user', async () => {
  await injectFault({ path: '/zun/algod/v2/transactions', kind: 'status', status: 400 });
  pay();
  await waitForPrompt();
  device().decide(true);
  const { error } = await outcome();
  expect(error?.name).not.toBe('SigningCancelledError');
  expect(error?.message).toMatch('Injected fault');
});

test.each<[string, string, () => void, () => void]>([
  [
    'is locked',
    'device_locked',
    () => (device().isLocked = true),
    () => (device().isLocked = false),
  ],
  [
    'shows its dashboard',
    'app_required',
    () => device().open('BOLOS'),
    () => device().open('Algorand'),
  ],
  ['is unplugged', 'connecting', () => (device().isOn = false), () => (device().isOn = true)],
])(
  'a device that %s gets the transaction as soon as it is ready',
  async (_, expected, breakDevice, repair) => {
    breakDevice();
    pay();
    await status(expected);
    repair();
    await waitForPrompt();
    device().decide(true);
    expect((await outcome()).state).toBe('completed');
  },
);

test('if the connection is lost during the prompt, the device reconnects and shows the prompt again', async () => {
  pay();
  await waitForPrompt();
  device().disconnectAll();
  await status('connecting');
  await waitForPrompt();
  device().decide(true);
  const { result } = await outcome();
  expect(sent(result?.transactionId)).toBe(amount - 1n);
});

test('a device that does not respond is reconnected', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
  const exchange = jest.spyOn(device(), 'exchange');
  exchange.mockReturnValueOnce(new Promise(() => undefined));
  pay();
  while (exchange.mock.calls.length === 0) await new Promise(setImmediate);
  await jest.advanceTimersByTimeAsync(5_000);
  const { ledgerStatus, ledgerError } = controller.getState();
  expect([ledgerStatus, ledgerError]).toEqual([
    'connecting',
    'Failed to communicate with Ledger device',
  ]);
  await jest.advanceTimersByTimeAsync(1_000);
  jest.useRealTimers();
  await waitForPrompt();
  device().decide(true);
  expect((await outcome()).state).toBe('completed');
});

test.each([
  ['Operation timed out', 3, 'Connection timeout. Please ensure your Ledger'],
  ['Device 1 is not connected', 205, 'Bluetooth connection failed. Please ensure your Ledger'],
])('the Bluetooth error "%s" is explained', async (message, errorCode, explanation) => {
  const { normalizeLedgerError } = await import('@/services/ledger/transport/transportErrors');
  const failure = Object.assign(new Error(message), { name: 'BleError', errorCode });
  const signing = jest.spyOn(services.app, 'signTransaction');
  signing.mockRejectedValueOnce(normalizeLedgerError(failure));
  pay();
  expect((await status('error')).ledgerError).toMatch(explanation);
});

test('if the device still answers an earlier connection over USB, it is reconnected', async () => {
  const { normalizeLedgerError } = await import('@/services/ledger/transport/transportErrors');
  const signing = jest.spyOn(services.app, 'signTransaction');
  signing.mockRejectedValueOnce(normalizeLedgerError(new Error('Invalid sequence')));
  pay();
  expect((await status('connecting')).ledgerError).toBe('The connection to your Ledger was lost.');
  await waitForPrompt();
  device().decide(true);
  expect((await outcome()).state).toBe('completed');
});

/** The first attempt to connect fails. */
async function payAfterForgottenPairing() {
  const { DevnetTransport } = await import('@/platform/ledger/DevnetTransport');
  await services.transport.disconnect();
  const failure = Object.assign(new Error(), { name: 'PeerRemovedPairing' });
  jest.spyOn(DevnetTransport, 'openAt').mockRejectedValueOnce(failure);
  pay();
  const { ledgerStatus } = await until(({ ledgerError }) =>
    /no longer knows/.test(`${ledgerError}`),
  );
  expect(ledgerStatus).toBe('connecting');
}

test('says why the connection to a known device fails, and goes on trying', async () => {
  await payAfterForgottenPairing();
  await waitForPrompt();
  device().decide(true);
  expect((await outcome()).state).toBe('completed');
});

test('after cancelling while the device is off, another payment can start immediately', async () => {
  device().isOn = false;
  pay();
  await status('connecting');
  controller.cancel();
  expect(controller.getState().state).toBe('idle');
  pay();
  await status('connecting');
  device().isOn = true;
  await waitForPrompt();
  device().decide(true);
  expect((await outcome()).state).toBe('completed');
});

test('approving a cancelled payment on the device sends nothing, and the next payment waits for that', async () => {
  pay();
  await waitForPrompt();
  controller.cancel();
  pay();
  const { ledgerError } = await status('error');
  expect(ledgerError).toMatch('earlier transaction');
  device().decide(true);
  await status('waiting_confirmation');
  await waitForPrompt();
  device().decide(true);
  const { result } = await outcome();
  expect(sent(result?.transactionId)).toBe(amount - 1n);
  const { byId } = running.devnet.world.chains.zun.history;
  expect([...byId.values()].some(({ txn }) => txn.payment?.amount === amount - 2n)).toBe(false);
});

describe('a Ledger with an unknown id', () => {
  const OLD_ID = '11415:1';

  /** Changes the stored device id, as if the Ledger had been replaced or the wallet moved to another phone. */
  async function withOldId(changes: Partial<AccountRecord> = {}) {
    const { MultiAccountWalletService } =
      await import('@/services/accounts/MultiAccountWalletService');
    account = await MultiAccountWalletService.updateAccountMetadata(
      account.id,
      (known) => ({ ...known, ...changes, deviceId: OLD_ID }) as AccountRecord,
    );
  }
  async function storedId() {
    const { MultiAccountWalletService } =
      await import('@/services/accounts/MultiAccountWalletService');
    const stored = await MultiAccountWalletService.findAccountByAddress(account.address);
    return (stored as LedgerAccountRecord).deviceId;
  }
  afterEach(() => withOldId({ address: from }));

  test.each([true, false])(
    'signs if it has the key (connected before: %s)',
    async (isConnected) => {
      await withOldId();
      if (isConnected) pay();
      else await payAfterForgottenPairing();
      await waitForPrompt();
      expect(await storedId()).toBe(OLD_ID);
      device().decide(true);
      const { result } = await outcome();
      expect(sent(result?.transactionId)).toBe(amount - 1n);
      expect(await storedId()).toBe(services.deviceId);
    },
  );

  test('shows no prompt if it does not have the key', async () => {
    await withOldId({ address: person('alice').address });
    await services.transport.disconnect();
    pay('zun-mainnet', person('alice').address);
    const { ledgerError } = await status('error');
    expect(ledgerError).toMatch('does not hold the key');
    expect(device().hasPrompt).toBe(false);
    expect(await storedId()).toBe(OLD_ID);
  });

  test('is rejected if it reports the right public key but returns an invalid signature', async () => {
    await withOldId();
    const { exchange } = device();
    jest.spyOn(device(), 'exchange').mockImplementation(async (command) => {
      const answer = await exchange.call(device(), command);
      const isSignature = command[1] === 0x08 && answer.length > 2;
      return isSignature ? Buffer.concat([Buffer.alloc(64, 7), answer.subarray(64)]) : answer;
    });
    pay();
    await waitForPrompt();
    device().decide(true);
    const { ledgerError } = await status('error');
    expect(ledgerError).toMatch('does not hold the key');
    expect(await storedId()).toBe(OLD_ID);
    jest.restoreAllMocks();
  });
});

test('a watch account can pay if it is rekeyed to the Ledger', async () => {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const dave = person('dave');
  const network = running.NetworkService.getInstance('zun-mainnet');
  const rekeying = makePaymentTxnWithSuggestedParamsFromObject({
    sender: dave.address,
    receiver: dave.address,
    amount: 0,
    rekeyTo: from,
    suggestedParams: await network.getSuggestedParams(),
  });
  const watched = await MultiAccountWalletService.addWatchAccount({ address: dave.address });
  await network.submitTransaction(rekeying.signTxn(dave.secretKey));

  void controller.initializeSigningFlow({
    type: 'zun_transfer',
    account: { ...watched, type: 'watch', source: 'manual_import' },
    transferParams: { from: dave.address, to, amount: 4321n, networkId: 'zun-mainnet' },
  });
  await waitForPrompt();
  device().decide(true);
  const { result } = await outcome();
  expect(sent(result?.transactionId)).toBe(4321n);
});
