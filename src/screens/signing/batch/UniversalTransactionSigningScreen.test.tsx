import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import {
  ABIMethod,
  type ABIType,
  assignGroupID,
  bytesToBase64,
  decodeUnsignedTransaction,
  OnApplicationComplete,
  type SuggestedParams,
  Transaction,
  type TransactionParams,
  TransactionType,
} from 'algosdk';
import { Alert, Text } from 'react-native';

import { deferred, createWatchWallet } from '~/tests/support/walletFixture';
import type { UnifiedTransactionAuthModalProps } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import type { AccountRecord } from '@/services/model/types';
import type { KeyHolder } from '@/services/model/ownAccount';
import * as signers from '@/services/secure/signers';
import { chainIdOf, genesisHashes } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import {
  getNavigationCallbacks,
  registerNavigationCallbacks,
} from '@/services/authorisation/navigationCallbacks';
import type { RouteParamList, UniversalTransactionSigningRouteParams } from '@/navigation/routes';
import { UniversalTransactionSigningScreen } from './UniversalTransactionSigningScreen';

/** The authorisation has tests of its own. These check the props that the modal gets, and call its callbacks. */
let modal: UnifiedTransactionAuthModalProps;
jest.mock('@/components/signing/transaction/UnifiedTransactionAuthModal', () => ({
  UnifiedTransactionAuthModal: (props: typeof modal) => {
    modal = props;
    return null;
  },
}));

const Stack = createNativeStackNavigator<RouteParamList>();
const navigation = createNavigationContainerRef<RouteParamList>();
const alert = jest.spyOn(Alert, 'alert');
const findSigner = jest.spyOn(signers, 'findSigner');
const onSuccess = jest.fn();
const onReject = jest.fn();
let account: AccountRecord;
let stranger: string;

const suggestedParams = {
  fee: 1000,
  flatFee: true,
  minFee: 1000,
  firstValid: 1,
  lastValid: 1000,
  genesisHash: Buffer.from(genesisHashes['algorand-mainnet'], 'base64'),
};
const encode = (fields: Partial<TransactionParams>) =>
  bytesToBase64(
    new Transaction({
      type: TransactionType.pay,
      sender: account.address,
      suggestedParams,
      ...fields,
    }).toByte(),
  );
const payment = () => encode({ paymentParams: { receiver: stranger, amount: 1_500_000 } });

async function openScreen(
  params: Partial<UniversalTransactionSigningRouteParams>,
  whileReading?: () => Promise<void>,
) {
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Main">{() => <Text>Opener</Text>}</Stack.Screen>
        <Stack.Screen name="WalletConnectError">{() => null}</Stack.Screen>
        <Stack.Screen
          name="UniversalTransactionSigning"
          component={UniversalTransactionSigningScreen}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const callbackId = registerNavigationCallbacks({ onSuccess, onReject });
  const all = { transactions: [payment()], account, callbackId, ...params };
  await act(async () => navigation.navigate('UniversalTransactionSigning', all));
  await screen.findByText('Sign with Account');
  await whileReading?.();
  await waitFor(() => expect(button('Sign')).not.toBeBusy());
  return callbackId;
}
const button = (name: string) => screen.getByRole('button', { name });

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  for (const mock of [alert, onSuccess, onReject]) mock.mockReset();
  const { accounts } = await createWatchWallet(2);
  account = accounts[0]!;
  stranger = accounts[1]!.address;
  findSigner.mockResolvedValue({ keyLocation: 'phone', keyHolder: {} as KeyHolder });
  jest
    .spyOn(NetworkService.prototype, 'getSuggestedParams')
    .mockResolvedValue({ ...suggestedParams, firstValid: 1 });
});

afterEach(() => void jest.useRealTimers());

test('warns if a payment of 0 rekeys and closes the account', async () => {
  const nothing = encode({
    paymentParams: { receiver: account.address, amount: 0, closeRemainderTo: stranger },
    rekeyTo: stranger,
  });
  await openScreen({ transactions: [payment(), nothing] });
  expect(screen.getAllByText(stranger)).toHaveLength(5); // in both warnings, and in the details
  expect(screen.getByText(/Only the key of this address does:$/)).toBeOnTheScreen();
  expect(screen.getByRole('alert')).toHaveTextContent(
    'Hands the whole account over · Empties and closes the account',
  );
});

test('an account that is only watched does not pass for an own one, whatever its name is', async () => {
  await openScreen({ transactions: [payment()] });
  expect(screen.getByText(stranger)).toBeOnTheScreen();
  expect(screen.getAllByText(/\(Watch Only\)/)).not.toHaveLength(0);
});

test('whose tokens are sent stands above them, as another account may be the active one', async () => {
  await openScreen({ transactions: [payment()] });
  const texts = screen.getAllByText(/./).map((text) => String(text.props.children));
  expect(texts.slice(0, texts.indexOf('You send'))).toContain(account.label);
});

test('the warning above the buttons starts with the heaviest risk', async () => {
  const decoys = [
    encode({ type: TransactionType.keyreg, keyregParams: {} }),
    encode({
      paymentParams: { receiver: stranger, amount: 0 },
      suggestedParams: { ...suggestedParams, fee: 5_000_000 },
    }),
  ];
  const rekeying = encode({
    paymentParams: { receiver: stranger, amount: 0 },
    rekeyTo: stranger,
  });
  await openScreen({ transactions: [...decoys, rekeying] });
  expect(screen.getByRole('alert')).toHaveTextContent(
    'Hands the whole account over · Unusually high fee · Takes the account offline',
  );
});

test('the warning of the screen that prepared the transactions stands above the buttons', async () => {
  await openScreen({ warning: 'High price impact' });
  expect(screen.getByRole('alert')).toHaveTextContent('High price impact');
});

test('a fee of 0 is shown, also for an entry that can’t be read', async () => {
  const free = encode({
    paymentParams: { receiver: stranger, amount: 1 },
    suggestedParams: { ...suggestedParams, fee: 0 },
  });
  await openScreen({ transactions: [free, 'AAAA'], chainId: chainIdOf('algorand-mainnet') });
  expect(screen.getAllByText(/^0\.0+ ALGO$/)).toHaveLength(2);
});

test('all transactions of a long request appear', async () => {
  await openScreen({ transactions: Array.from({ length: 30 }, payment) });
  expect(await screen.findByText('Transaction 30')).toBeOnTheScreen();
  expect(screen.getAllByText(/^Transaction \d+$/)).toHaveLength(30);
});

test('the overview includes the balance that a closing payment transfers', async () => {
  const paymentParams = { receiver: stranger, amount: 1, closeRemainderTo: stranger };
  await openScreen({ transactions: [encode({ paymentParams })] });
  expect(screen.getByText('All your ALGO')).toBeOnTheScreen();
});

test('the overview includes the balance that closing an asset transfers', async () => {
  const named = new Map([[7, { decimals: 2, unitName: 'USD' }]]);
  jest.spyOn(NetworkService.prototype, 'getDecimals').mockResolvedValue(2);
  jest.spyOn(NetworkService.prototype, 'getAssetParameters').mockResolvedValue(named);
  const closing = { assetIndex: 7, receiver: stranger, amount: 0, closeRemainderTo: stranger };
  await openScreen({
    transactions: [encode({ type: TransactionType.axfer, assetTransferParams: closing })],
  });
  expect(await screen.findByText('All your USD')).toBeOnTheScreen();
});

test('the overview includes an NFT that the ninth of twelve transactions transfers', async () => {
  const method = ABIMethod.fromSignature('arc72_transferFrom(address,address,uint256)void');
  const args = [account.address, stranger, 3].map((value, i) =>
    (method.args[i]!.type as ABIType).encode(value),
  );
  const appArgs = [method.getSelector(), ...args];
  const appCallParams = { appIndex: 9, onComplete: OnApplicationComplete.NoOpOC, appArgs };
  const transactions = Array.from({ length: 12 }, (_, i) =>
    i === 8
      ? encode({ type: TransactionType.appl, appCallParams })
      : encode({ paymentParams: { receiver: stranger, amount: 0 } }),
  );
  await openScreen({ transactions });
  expect(screen.getAllByText('NFT #3 of collection 9')).toHaveLength(2); // in the overview and in the transaction
});

test('warns if a transaction is not for the requested network, or not valid yet', async () => {
  const transaction = encode({
    paymentParams: { receiver: stranger, amount: 1 },
    suggestedParams: { ...suggestedParams, firstValid: 5_000_000, lastValid: 5_001_000 },
  });
  await openScreen({
    transactions: [transaction],
    chainId: chainIdOf('zun-mainnet'),
  });
  expect(screen.getByRole('alert')).toHaveTextContent(
    'For another network · Valid only in the future',
  );
});

test('on a slow network, a transaction that becomes valid later can’t be signed without its warning', async () => {
  jest.useFakeTimers();
  const current = deferred<SuggestedParams>();
  jest.spyOn(NetworkService.prototype, 'getSuggestedParams').mockReturnValue(current.promise);
  const later = encode({
    paymentParams: { receiver: stranger, amount: 1 },
    suggestedParams: { ...suggestedParams, firstValid: 5000, lastValid: 6000 },
  });
  await openScreen({ transactions: [later] }, async () => {
    await act(() => jest.advanceTimersByTimeAsync(8_000));
    expect(button('Sign')).toBeBusy();
    await act(async () => current.resolve(suggestedParams));
  });
  expect(screen.getByRole('alert')).toHaveTextContent('Valid only in the future');
});

test('signing is disabled, with the reason, if the account has no signer on the batch’s network', async () => {
  findSigner.mockResolvedValue({ keyLocation: 'none', cannotSignReason: 'No key' });
  await openScreen({});
  expect(findSigner).toHaveBeenCalledWith(account.address, 'algorand-mainnet');
  expect(screen.getByRole('alert')).toHaveTextContent('No key');
  expect(button('Sign')).toBeDisabled();
});

test('nothing can be signed while the decimals of an asset are being read', async () => {
  const decimals = deferred<number>();
  const named = new Map([[7, { decimals: 2, unitName: 'USD' }]]);
  jest.spyOn(NetworkService.prototype, 'getDecimals').mockReturnValue(decimals.promise);
  jest.spyOn(NetworkService.prototype, 'getAssetParameters').mockResolvedValue(named);
  const assetTransferParams = { assetIndex: 7, receiver: stranger, amount: 1234 };
  const transfer = encode({ type: TransactionType.axfer, assetTransferParams });
  await openScreen({ transactions: [transfer] }, async () => {
    expect(screen.getByText('Reading the transactions...')).toBeOnTheScreen();
    expect(button('Sign')).toBeBusy();
    await act(async () => decimals.resolve(2));
  });
  expect(screen.getAllByText('12.34 USD')).toHaveLength(2);
});

test('signs the reviewed transactions, and disables the buttons while the opener handles the result', async () => {
  const transactions = [payment()];
  const work = deferred<void>();
  onSuccess.mockReturnValue(work.promise);
  await openScreen({ transactions });
  await fireEvent.press(button('Sign'));
  expect(modal.request).toMatchObject({
    type: 'batch_transaction',
    account,
    walletConnectParams: {
      transactions: [{ txn: transactions[0], signers: [account.address] }],
      accountAddress: account.address,
    },
  });
  const [reviewed] = modal.request!.walletConnectParams!.decodedTransactions!;
  expect(bytesToBase64(reviewed!.toByte())).toBe(transactions[0]);

  const result = { success: true, signedTransactions: ['signed'] };
  await act(async () => modal.onComplete(true, result));
  expect(onSuccess.mock.calls).toEqual([[result, expect.any(Function)]]);
  expect(modal.visible).toBe(false);
  expect(button('Sign')).toBeDisabled();
  expect(button('Reject')).toBeDisabled();
  await act(async () => work.resolve());
  expect(button('Sign')).toBeEnabled();
});

test('the opener can close this screen, even if another one has opened above it', async () => {
  onSuccess.mockImplementation((_, leave) => leave());
  await openScreen({});
  await fireEvent.press(button('Sign'));
  await act(async () => navigation.dispatch(StackActions.push('WalletConnectError')));
  await act(async () => modal.onComplete(true, { success: true }));
  expect(navigation.getRootState()!.routes.map(({ name }) => name)).toEqual([
    'Main',
    'WalletConnectError',
  ]);
});

test('transactions in `doNotSign` are labelled, not counted as costs, and not signed', async () => {
  const larger = encode({ paymentParams: { receiver: stranger, amount: 7_000_000 } });
  await openScreen({ transactions: [payment(), larger], doNotSign: [1] });
  expect(screen.getByText('Transaction 2 · not signed by this account')).toBeOnTheScreen();
  expect(screen.getAllByText(/^1\.50* ALGO$/)).toHaveLength(2);
  await fireEvent.press(button('Sign'));
  const { transactions } = modal.request!.walletConnectParams!;
  expect(transactions.map(({ signers }) => signers)).toEqual([[account.address], []]);
});

test('own transactions of the same group that are not signed now are labelled, and counted as costs', async () => {
  const group = [payment(), encode({ paymentParams: { receiver: stranger, amount: 7_000_000 } })];
  const members = group.map((txn) => decodeUnsignedTransaction(Buffer.from(txn, 'base64')));
  const transactions = assignGroupID(members).map((txn) => bytesToBase64(txn.toByte()));
  await openScreen({ transactions, doNotSign: [0] });
  expect(screen.getByText(/^8\.50* ALGO$/)).toBeOnTheScreen();
  expect(screen.getByText(/You may have signed them before/)).toBeOnTheScreen();
  expect(screen.getByText('Transaction 1 · yours, but not signed now')).toBeOnTheScreen();
});

test('after a reported failure, the batch can be signed again', async () => {
  await openScreen({});
  await fireEvent.press(button('Sign'));
  await act(async () =>
    modal.onComplete(false, { success: false, error: new Error('The device is gone') }),
  );
  expect(alert.mock.lastCall?.slice(0, 2)).toEqual(['Error', 'The device is gone']);
  await fireEvent.press(button('Sign'));
  expect(modal.visible).toBe(true);
  expect(onSuccess).not.toHaveBeenCalled();
});

test('a rejection is reported to the opener once, and closing the screen removes the callbacks', async () => {
  const work = deferred<void>();
  onReject.mockReturnValue(work.promise);
  const callbackId = await openScreen({});
  await fireEvent.press(button('Reject'));
  await fireEvent.press(button('Reject'));
  expect(onReject).toHaveBeenCalledTimes(1);
  await act(async () => work.resolve());

  await screen.unmount();
  expect(getNavigationCallbacks(callbackId)).toBeUndefined();
});

test('without callbacks, a rejection closes the screen', async () => {
  await openScreen({ callbackId: undefined });
  await fireEvent.press(button('Reject'));
  await waitFor(() => expect(navigation.getCurrentRoute()?.name).toBe('Main'));
});

test('without an account nothing can be signed', async () => {
  await openScreen({ account: undefined });
  expect(button('Sign')).toBeDisabled();
  expect(button('Reject')).toBeEnabled();
});
