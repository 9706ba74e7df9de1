import {
  NavigationContainer,
  createNavigationContainerRef,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { type AlertButton, Linking, Text } from 'react-native';

import { journalEntry } from '~/tests/support/journalEntry';
import { mockBalances, balanceOf, createWatchWallet } from '~/tests/support/walletFixture';
import type { UnifiedTransactionAuthModalProps } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import type { AccountRecord } from '@/services/model/types';
import { IlumoService } from '@/services/network/names/ilumo';
import * as dialogs from '@/platform/dialogs/dialogs';
import { HigherFeeError } from '@/services/transactions/create/fees';
import { getTransactionCacheKey } from '@/services/transactions/create/transfers';
import * as finishing from '@/services/transactions/send/finishTransaction';
import { journal } from '@/services/transactions/send/journal/journal';
import { TransactionService } from '@/services/transactions/TransactionService';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { useNetworkStore } from '@/stores/networkStore';
import type { RouteParamList, TransactionConfirmationRouteParams } from '@/navigation/routes';
import { TransactionConfirmationScreen } from './TransactionConfirmationScreen';
import { TransactionResultScreen } from '@/screens/signing/result/TransactionResultScreen';
import { useAssetImage } from './useAssetImage';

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
let account: AccountRecord;
let recipient: string;
let build: jest.SpyInstance;

async function openConfirmation(params: Partial<TransactionConfirmationRouteParams> = {}) {
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="HomeMain">{() => <Text>Home</Text>}</Stack.Screen>
        <Stack.Screen name="Send">{() => <Text>Form</Text>}</Stack.Screen>
        <Stack.Screen name="TransactionConfirmation" component={TransactionConfirmationScreen} />
        <Stack.Screen name="TransactionResult" component={TransactionResultScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const transfer: TransactionConfirmationRouteParams = {
    recipient,
    recipientName: 'bob.zun',
    amount: '1.5',
    assetSymbol: 'ALGO',
    assetType: 'zun',
    assetDecimals: 6,
    estimatedFee: 1000,
    fromAccount: account,
    networkId: 'algorand-mainnet',
    ...params,
  };
  await act(async () => navigation.navigate('Send'));
  await act(async () => navigation.navigate('TransactionConfirmation', transfer));
  await waitFor(() => expect(button('Confirm & Send')).not.toBeBusy());
}
const button = (name: string) => screen.getByRole('button', { name });
const press = (name: string) => fireEvent.press(button(name));
const routes = () => navigation.getRootState()!.routes.map(({ name }) => name);

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  build = jest
    .spyOn(TransactionService, 'buildTransaction')
    .mockRejectedValue(new Error('offline'));
  const { accounts } = await createWatchWallet(2);
  account = accounts[0]!;
  recipient = accounts[1]!.address;
});
afterEach(() => {
  jest.restoreAllMocks();
  setLocaleSource(() => undefined);
});

test('after a payment, the result replaces the confirmation and links to the explorer and home', async () => {
  const opened = jest.spyOn(Linking, 'openURL').mockResolvedValue();
  jest.spyOn(Linking, 'canOpenURL').mockResolvedValue(true);
  await openConfirmation();
  await press('Confirm & Send');
  expect(screen.getByText(recipient)).toBeOnTheScreen();
  expect(modal.message).toBe(`Authenticate to send 1.50 ALGO to bob.zun\n${recipient}`);
  const outcome = { status: 'confirmed', transactionId: 'ABC' } as const;
  await act(async () => modal.onComplete(true, { success: true, outcome }));

  expect(screen.getByText('Transaction Sent!')).toBeOnTheScreen();
  expect(screen.getByText('0.001000 ALGO')).toBeOnTheScreen();
  expect(screen.getByText(recipient)).toBeOnTheScreen();
  expect(routes()).toEqual(['HomeMain', 'Send', 'TransactionResult']);
  await press('View in Block Explorer');
  await waitFor(() => expect(opened).toHaveBeenCalledWith(expect.stringMatching(/allo\/tx\/ABC$/)));
  await press('Back to Home');
  expect(routes()).toEqual(['HomeMain']);
});

test('after a failure, the result shows the reason and leads back to the form', async () => {
  await openConfirmation();
  await press('Confirm & Send');
  await act(async () =>
    modal.onComplete(false, { success: false, error: new Error('The device is gone') }),
  );
  expect(screen.getByText('The device is gone')).toBeOnTheScreen();
  expect(screen.queryByText('View in Block Explorer')).toBeNull();
  await press('Try Again');
  expect(routes()).toEqual(['HomeMain', 'Send']);
});

test('after a cancelled authorisation, the payment can be confirmed again', async () => {
  await openConfirmation();
  await press('Confirm & Send');
  await act(async () => modal.onCancel());
  expect(modal).toMatchObject({ visible: false, request: null });
  await press('Confirm & Send');
  expect(modal.request?.transferParams?.amount).toBe(1_500_000n);
});

test('a higher fee is shown before it is authorised, in the number format of the locale', async () => {
  setLocaleSource(() => 'de-DE');
  const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  build.mockRejectedValueOnce(new Error('Build failed', { cause: new HigherFeeError(2500n) }));
  await openConfirmation();
  expect(screen.getByText('1,501000 ALGO')).toBeOnTheScreen();
  await press('Confirm & Send');
  await waitFor(() => expect(screen.getByText('1,502500 ALGO')).toBeOnTheScreen());
  expect(dialog.mock.lastCall![1]).toContain('0,002500 ALGO');
  expect(modal.request).toBeNull();
  expect(screen.queryByRole('alert')).toBeNull();

  await press('Confirm & Send');
  expect(modal.request?.transferParams?.maxCost).toBe(2500n);
  expect(modal.message).toBe(`Authenticate to send 1,50 ALGO to bob.zun\n${recipient}`);
  // It may also rise while the user authorises
  const error = new HigherFeeError(40_000n);
  await act(async () => modal.onComplete(false, { success: false, error }));
  expect(screen.getByText('1,540000 ALGO')).toBeOnTheScreen();
  expect(screen.getByRole('alert')).toHaveTextContent('Unusually high fee');
  expect(routes()).toEqual(['HomeMain', 'Send', 'TransactionConfirmation']);
});

describe('an equal payment is unclear', () => {
  let dialog: jest.SpyInstance;

  async function confirm() {
    dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
    const transfer = { from: account.address, to: recipient, amount: 1_500_000n } as const;
    const network = { assetType: 'zun', networkId: 'algorand-mainnet' } as const;
    const key = getTransactionCacheKey({ ...transfer, ...network });
    await journal.add(journalEntry({ transactionId: 'ABC', key, address: account.address }));
    await openConfirmation();
    await press('Confirm & Send');
    await waitFor(() => expect(dialog.mock.lastCall?.[0]).toBe('Not Confirmed Yet'));
    expect(modal.request).toBeNull();
  }
  const choose = (text: string) =>
    act(async () =>
      dialog.mock.lastCall![2].find((button: AlertButton) => button.text === text).onPress?.(),
    );
  afterEach(() => journal.clear());

  test('the user can finish that one, and learns that no other was sent', async () => {
    const finished = { status: 'confirmed', transactionId: 'ABC', sentAt: Date.now() } as const;
    const finish = jest.spyOn(finishing, 'finishTransaction').mockResolvedValue(finished);
    await confirm();
    await choose('Finish It');
    expect(finish.mock.lastCall![0]).toBe('ABC');
    expect(await screen.findByText(/It has gone through. Nothing new was sent/)).toBeOnTheScreen();
    expect(screen.queryByRole('button', { name: 'Try Again' })).toBeNull();
  });

  test('or leave everything as it is', async () => {
    await confirm();
    await choose('Cancel');
    expect(routes().at(-1)).toBe('TransactionConfirmation');
  });
});

test('"Try Again" finishes a payment whose outcome is unknown, without the form or a PIN', async () => {
  const finish = jest.spyOn(finishing, 'finishTransaction');
  await openConfirmation();
  const unknown = { status: 'unknown', transactionId: 'ABC' } as const;
  await act(async () => modal.onComplete(false, { success: false, outcome: unknown }));
  finish.mockResolvedValueOnce(unknown);
  await press('Try Again');
  expect(button('Try Again')).toBeOnTheScreen();
  finish.mockResolvedValueOnce({ status: 'confirmed', transactionId: 'ABC' });
  await press('Try Again');
  expect(await screen.findByText('Transaction Sent!')).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: 'Try Again' })).toBeNull();
  expect(finish.mock.calls.slice(-2).map(([id]) => id)).toEqual(['ABC', 'ABC']);
});

test('"Send Again" checks the balance and the limits, which the form didn’t', async () => {
  const check = jest
    .spyOn(TransactionService, 'validateTransaction')
    .mockResolvedValue(['Insufficient ALGO balance']);
  const dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  const sendAgain = async () => {
    await press('Confirm & Send');
    const outcome = { status: 'confirmed', isEarlier: true, transactionId: 'ABC' } as const;
    await act(async () => modal.onComplete(false, { success: false, outcome }));
    expect(modal.request).toBeNull();
    await act(async () => dialog.mock.lastCall![2]!.at(-1)!.onPress!());
  };
  await openConfirmation();
  await sendAgain();
  await waitFor(() => expect(dialog.mock.lastCall![1]).toBe('Insufficient ALGO balance'));
  expect(modal.request).toBeNull();
  check.mockResolvedValue([]);
  await sendAgain();
  await waitFor(() => expect(modal.request).toMatchObject({ repeats: 'ABC' }));
});

test('the result of an earlier payment is gone once another one begins', async () => {
  await openConfirmation();
  const outcome = { status: 'confirmed', transactionId: 'ABC' } as const;
  await act(async () => modal.onComplete(true, { success: true, outcome }));
  await act(async () => navigation.dispatch(StackActions.push('Send')));
  expect(routes()).toEqual(['HomeMain', 'Send', 'Send']);
});

test('an address without a name is shown in full', async () => {
  await openConfirmation({ recipientName: undefined });
  expect(screen.getByText(recipient)).toBeOnTheScreen();
});

test('switching the active network does not change the network of the payment', async () => {
  await openConfirmation({ networkId: undefined });
  expect(screen.queryByText(/Sending on/)).toBeNull();
  await act(async () => useNetworkStore.setState({ currentNetwork: 'algorand-mainnet' }));
  await press('Confirm & Send');
  expect(modal.request?.transferParams?.networkId).toBe('zun-mainnet');
});

test('an asset without an image shows that of its twin', async () => {
  const { mappingId, tokens } = TokenMappingService.getInstance()
    .getCachedMappings()
    .find((mapping) => mapping.tokens.length > 1 && mapping.tokens.every((t) => t.assetId > 0))!;
  const [own, twin] = tokens;
  const imageUrl = 'https://example.org/twin.png';
  mockBalances((address, networkId) =>
    balanceOf(
      address,
      0n,
      networkId === twin!.networkId
        ? [{ assetId: twin!.assetId, amount: 1n, decimals: 0, assetType: 'asa', imageUrl }]
        : [],
    ),
  );
  const transfer = { assetId: own!.assetId, mappingId, fromAccount: account };
  const { result } = await renderHook(() => useAssetImage(transfer, own!.networkId));
  await waitFor(() => expect(result.current).toBe(imageUrl));
});
