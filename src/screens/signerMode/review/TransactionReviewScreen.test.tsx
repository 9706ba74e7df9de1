import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import {
  assignGroupID,
  OnApplicationComplete,
  Transaction,
  type TransactionParams,
  TransactionType,
} from 'algosdk';
import { Alert, Text } from 'react-native';

import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { genesisHashes } from '@/services/network/genesisHashes';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import type { RouteParamList } from '@/navigation/routes';
import { TransactionReviewScreen } from './TransactionReviewScreen';

const Stack = createNativeStackNavigator<RouteParamList>();

const build = (fields: Partial<TransactionParams>) =>
  new Transaction({
    type: TransactionType.pay,
    sender: alice,
    paymentParams: { receiver: bob, amount: 2_500_000 },
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisHash: Buffer.from(genesisHashes['algorand-mainnet'], 'base64'),
    },
    ...fields,
  });

const openReview = (...transactions: Transaction[]) => openReviewFrom(undefined, ...transactions);

async function openReviewFrom(dappName: string | undefined, ...transactions: Transaction[]) {
  const request = await RemoteSignerService.createSigningRequest(transactions, [], { dappName });
  useRemoteSignerStore.getState().setPendingRequest(request);
  await render(
    <NavigationContainer
      initialState={{
        index: 1,
        routes: [
          { name: 'SignRequestScanner' },
          // The network given in the request is wrong here, and must be ignored
          {
            name: 'RemoteSignerTransactionReview',
            params: { request: { ...request, net: 'zun-mainnet' } },
          },
        ],
      }}
    >
      <Stack.Navigator>
        <Stack.Screen name="SignRequestScanner">{() => <Text>Scanner</Text>}</Stack.Screen>
        <Stack.Screen name="RemoteSignerTransactionReview" component={TransactionReviewScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
}

beforeEach(() => jest.spyOn(console, 'warn').mockReturnValue());
afterEach(() => jest.restoreAllMocks());

test('shows the amounts and risks of all transactions in a group', async () => {
  const assetTransferParams = { assetIndex: 77, receiver: bob, amount: 5 };
  await openReview(
    ...assignGroupID([
      build({}),
      build({ type: TransactionType.axfer, paymentParams: undefined, assetTransferParams }),
      build({ rekeyTo: carol, paymentParams: { receiver: alice, amount: 0 } }),
    ]),
  );
  for (const text of [
    'Network: algorand-mainnet',
    'Atomic Group: 3 transactions',
    '2.500000',
    'ALGO',
    '5',
    'base units of ASA #77',
    'Hands the whole account over',
    carol,
    'Sign All 3',
  ])
    expect(screen.getAllByText(text)[0]).toBeOnTheScreen();
});

test('says which account loses what if several are asked to sign', async () => {
  await openReview(
    build({ paymentParams: { receiver: carol, amount: 5 } }),
    build({ sender: bob, paymentParams: { receiver: carol, amount: 7 } }),
  );
  for (const address of [alice, bob]) expect(screen.getByText(address)).toBeOnTheScreen();
});

test('the recipient is shown with the whole address, before the full details and in them', async () => {
  await openReview(build({}));
  expect(screen.getAllByText(bob)).toHaveLength(1);
  await fireEvent.press(screen.getByRole('button', { name: 'Show Full Details' }));
  expect(screen.getAllByText(bob)).toHaveLength(2);
});

test('the full details of an application call show its arguments and accounts, without a network', async () => {
  await openReview(
    build({
      type: TransactionType.appl,
      paymentParams: undefined,
      appCallParams: {
        appIndex: 1234,
        onComplete: OnApplicationComplete.CloseOutOC,
        appArgs: [Buffer.from('withdraw')],
        accounts: [carol],
      },
    }),
  );
  await fireEvent.press(screen.getByRole('button', { name: 'Show Full Details' }));
  for (const text of ['Application ID', 'Leave an application', '“withdraw”', carol])
    expect(screen.getByText(text)).toBeOnTheScreen();
});

test('the name of the requesting app is one short line that can’t imitate other parts of the screen', async () => {
  await openReviewFrom(`Shop\n\nPayment\n1.000000\nALGO\n${'\n'.repeat(99)}To ${bob}`, build({}));
  expect(screen.getByText(/^From: /)).toHaveTextContent(/^From: “Shop Payment[^\n]{1,30}…”$/);
  await screen.unmount();
  await openReviewFrom('KC7YIE...4M3E', build({}));
  expect(screen.queryByText(/^From: /)).toBeNull();
});

test('a note is shown in one line, so that it can’t imitate other fields', async () => {
  await openReview(build({ note: Buffer.from('Hi\n\nReceiver\nYou') }));
  await fireEvent.press(screen.getByRole('button', { name: 'Show Full Details' }));
  expect(screen.getByText('“Hi Receiver You”')).toBeOnTheScreen();
});

test('a rejected request is removed', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await openReview(build({}));
  await fireEvent.press(screen.getByRole('button', { name: 'Reject' }));
  expect(useRemoteSignerStore.getState().pendingRequest).not.toBeNull();
  const [, , buttons] = alert.mock.lastCall!;
  await act(async () => buttons![1]!.onPress!());
  expect(useRemoteSignerStore.getState().pendingRequest).toBeNull();
  expect(screen.getByText('Scanner')).toBeOnTheScreen();
});
