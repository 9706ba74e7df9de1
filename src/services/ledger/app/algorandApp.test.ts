import { ed25519 } from '@noble/curves/ed25519.js';
import {
  ALGORAND_ZERO_ADDRESS_STRING,
  decodeSignedTransaction,
  makeApplicationNoOpTxnFromObject,
  makeAssetFreezeTxnWithSuggestedParamsFromObject,
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  makeKeyRegistrationTxnWithSuggestedParamsFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { createAsset } from '~/devnet/actions';
import { ledgerAccount } from '~/devnet/ledger/algorandApp';
import { person } from '~/devnet/people';
import { ledgerOnDevnet } from '~/tests/support/ledgerOnDevnet';
import { isLedgerSigningInProgress } from '@/services/ledger/signingFlag';

const { services, device, waitForPrompt, running } = ledgerOnDevnet();
const sender = ledgerAccount(3).address;
const receiver = person('bob').address;

const connect = async () => {
  await services.transport.disconnect();
  await services.transport.connect(services.deviceId, { transportType: 'usb' });
};

let suggestedParams: SuggestedParams;
beforeEach(async () => {
  Object.assign(device(), { isLocked: false, isResponsive: true });
  await connect();
  suggestedParams = await running.NetworkService.getInstance().getSuggestedParams();
});

const listShownFields = async (transaction: Transaction) =>
  (await import('./shownFields')).listShownFields(transaction);
const sign = (transaction: Transaction | Uint8Array, signerAddress = sender) =>
  services.app.signTransaction({ transaction, derivationIndex: 3, signerAddress });
const payment = (from = sender) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: from,
    receiver,
    amount: 1_500_000,
    suggestedParams,
  });

test('derives the accounts of consecutive indexes', async () => {
  const accounts = await services.app.deriveAccounts(2, 2);
  expect(accounts.map(({ address }) => address)).toEqual([ledgerAccount(2).address, sender]);
  expect(accounts[1]).toMatchObject({ derivationIndex: 3, derivationPath: "m/44'/283'/3'/0/0" });
});

test('the health check of the connection does not disturb other commands', async () => {
  let isDone = false;
  const checking = (async () => {
    while (!isDone) await services.transport.checkConnectionHealth();
  })();
  const deriving = services.app.deriveAccounts(0, 20).finally(() => (isDone = true));
  expect(await deriving).toHaveLength(20);
  await checking;
});

const voteKey = new Uint8Array(32).fill(1);
test.each<[string, () => Transaction, Record<string, string>]>([
  ['a payment', payment, { Receiver: receiver, Amount: 'ALGO 1.5' }],
  [
    'a payment that hands everything over',
    () =>
      makePaymentTxnWithSuggestedParamsFromObject({
        sender,
        receiver: ALGORAND_ZERO_ADDRESS_STRING,
        amount: 0,
        suggestedParams,
        closeRemainderTo: receiver,
        rekeyTo: receiver,
      }),
    { 'Rekey to': `WARNING: ${receiver}`, 'Close to': receiver },
  ],
  [
    'an asset transfer',
    () =>
      makeAssetTransferTxnWithSuggestedParamsFromObject({
        sender,
        receiver,
        assetIndex: 302190,
        amount: 7,
        suggestedParams,
        assetSender: receiver,
        closeRemainderTo: receiver,
      }),
    {
      'Asset ID': '#302190',
      Amount: 'Base unit 7',
      'Asset src': receiver,
      'Asset dst': receiver,
      'Asset close': receiver,
    },
  ],
  [
    'an opt-in',
    () =>
      makeAssetTransferTxnWithSuggestedParamsFromObject({
        sender,
        receiver: sender,
        assetIndex: 302190,
        amount: 0,
        suggestedParams,
      }),
    { 'Asset ID': '#302190' },
  ],
  [
    'the freezing of an asset',
    () =>
      makeAssetFreezeTxnWithSuggestedParamsFromObject({
        sender,
        assetIndex: 302190,
        freezeTarget: receiver,
        frozen: true,
        suggestedParams,
      }),
    { 'Asset ID': '302190' },
  ],
  [
    'an application call that needs several messages',
    () =>
      makeApplicationNoOpTxnFromObject({
        sender,
        appIndex: 12,
        appArgs: [new Uint8Array(600).fill(9)],
        suggestedParams,
      }),
    { 'App ID': '12' },
  ],
  [
    'a key registration',
    () =>
      makeKeyRegistrationTxnWithSuggestedParamsFromObject({
        sender,
        voteKey,
        selectionKey: voteKey,
        stateProofKey: new Uint8Array(64).fill(2),
        voteFirst: 1,
        voteLast: 3000,
        voteKeyDilution: 55,
        suggestedParams,
      }),
    { 'Vote PK': Buffer.from(voteKey).toString('base64') },
  ],
])('%s is signed, and the wallet tells before what the device shows', async (_, make, shown) => {
  const transaction = make();
  const signing = sign(transaction);
  const screens = await waitForPrompt();
  expect(Object.fromEntries(screens.map(({ title, text }) => [title, text]))).toMatchObject(shown);
  const announced = await listShownFields(transaction);
  expect(Object.fromEntries(announced.map(({ label, value }) => [label, value]))).toEqual(shown);
  device().decide(true);

  const { txID, signature, signedTransaction } = await signing;
  expect(txID).toBe(transaction.txID());
  const key = ledgerAccount(3).secretKey.slice(32);
  expect(ed25519.verify(signature, transaction.bytesToSign(), key)).toBe(true);
  expect(decodeSignedTransaction(signedTransaction)).toMatchObject({ sig: signature });
});

test('the amounts on the device are explained as the wallet shows them', async () => {
  const { zun } = running.devnet.world.chains;
  const assetIndex = createAsset(zun, { name: 'Half', unitName: 'HALF', total: 100n, decimals: 1 });
  await running.NetworkService.getInstance().getAssetParameters([assetIndex]);
  const transfer = { sender, receiver, assetIndex, amount: 25, suggestedParams };
  const amounts = [payment(), makeAssetTransferTxnWithSuggestedParamsFromObject(transfer)].map(
    async (transaction) => (await listShownFields(transaction)).find(({ meaning }) => meaning),
  );
  expect(await Promise.all(amounts)).toEqual([
    { label: 'Amount', value: 'ALGO 1.5', meaning: '1.50 ZUN' },
    { label: 'Amount', value: 'Base unit 25', meaning: 'or 2.5 HALF' },
  ]);
});

test('an amount is also announced as a device shows it that knows the asset by name', async () => {
  const network = running.NetworkService.getInstance('algorand-mainnet');
  const [assetIndex, params] = [31566704, await network.getSuggestedParams()];
  await network.getAssetParameters([assetIndex]);
  const transaction = makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender,
    receiver,
    assetIndex,
    amount: 2_750_000,
    suggestedParams: params,
  });
  const signing = sign(transaction);
  const shown = (await waitForPrompt()).find(({ title }) => title === 'Amount');
  device().decide(true);
  await signing;
  expect(shown).toMatchObject({ text: 'USDC 2.75' });
  expect(await listShownFields(transaction)).toContainEqual({
    label: 'Amount',
    value: 'Base unit 2750000',
    meaning: 'or 2.75 USDC',
  });
});

test('for a rekeyed sender, the signed transaction contains the auth address', async () => {
  const signing = sign(payment(receiver).toByte());
  await waitForPrompt();
  device().decide(true);
  const { signedTransaction } = await signing;
  expect(decodeSignedTransaction(signedTransaction).sgnr?.toString()).toBe(sender);
});

describe('signing fails', () => {
  afterEach(() => expect(isLedgerSigningInProgress()).toBe(false));

  test.each<[string, (ledger: ReturnType<typeof device>) => void, string]>([
    ['the user rejects the transaction', (ledger) => ledger.decide(false), 'LEDGER_USER_REJECTED'],
    ['the connection is lost', (ledger) => ledger.disconnectAll(), 'LEDGER_DEVICE_NOT_CONNECTED'],
  ])('if %s', async (_, act, code) => {
    const signing = sign(payment());
    await waitForPrompt();
    act(device());
    await expect(signing).rejects.toMatchObject({ code });
  });

  test('if the device is locked', async () => {
    device().isLocked = true;
    await expect(sign(payment())).rejects.toMatchObject({ code: 'LEDGER_STATUS_21781' });
  });

  test('if the device does not respond', async () => {
    device().isResponsive = false;
    jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
    const signing = expect(sign(payment())).rejects.toMatchObject({
      code: 'LEDGER_COMMUNICATION_ERROR',
    });
    await jest.advanceTimersByTimeAsync(5_000);
    jest.useRealTimers();
    await signing;
  });

  test('if the device has other keys, without a prompt', async () => {
    await expect(sign(payment(), receiver)).rejects.toMatchObject({
      code: 'LEDGER_INVALID_DEVICE',
    });
    await expect(services.app.requireKey(receiver, 3)).rejects.toMatchObject({
      code: 'LEDGER_INVALID_DEVICE',
    });
    await services.app.requireKey(sender, 3);
    expect(device().hasPrompt).toBe(false);
  });

  test('while the device shows another transaction', async () => {
    const first = sign(payment());
    await waitForPrompt();
    await expect(sign(payment())).rejects.toMatchObject({ code: 'LEDGER_BUSY' });
    expect(isLedgerSigningInProgress()).toBe(true);
    device().decide(true);
    await first;
  });

  test('if the device can’t read the transaction, with a way on', async () => {
    const unreadable = Object.assign(payment(), { toByte: () => new Uint8Array([1, 2]) });
    await expect(sign(unreadable)).rejects.toThrow(/^Your Ledger cannot read this.* Update/);
  });

  test('if the bytes are not a valid transaction', async () => {
    await expect(sign(new Uint8Array([1, 2]))).rejects.toMatchObject({
      code: 'LEDGER_INVALID_TRANSACTION',
    });
  });
});

describe('verifyApp', () => {
  const check = () => services.app.verifyApp({ requireAppOpen: true, attempts: 1 });

  test('names the app that is open instead', async () => {
    device().open('Bitcoin');
    await connect();
    await expect(check()).rejects.toThrow('Bitcoin app is open instead of Algorand app.');
    await expect(check()).rejects.toMatchObject({ code: 'LEDGER_APP_NOT_OPEN' });
    device().open('Algorand');
    await connect();
    expect(await check()).toEqual({ name: 'Algorand', version: '2.1.14' });
  });

  test('recognises a locked device', async () => {
    device().isLocked = true;
    await expect(check()).rejects.toMatchObject({ code: 'LEDGER_DEVICE_LOCKED' });
  });

  test('sends no command while the device is signing', async () => {
    const exchange = jest.spyOn(device(), 'exchange');
    const signing = sign(payment());
    await waitForPrompt();
    exchange.mockClear();
    await check();
    await services.transport.checkConnectionHealth();
    expect(exchange).not.toHaveBeenCalled();
    device().decide(true);
    await signing;
  });
});
