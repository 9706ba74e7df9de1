/*
 * Runs the review screen on real `algosdk` transactions that `RemoteSignerService` has packed into
 * a signing request. `build` makes a payment whose fields a test may override; `review` puts the
 * request into the signer store and mounts the screen above a minimal scanner route. The tests
 * then read the texts on screen, open the full details, or reject the request and watch the store
 * and the navigation.
 */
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

import { person } from '~/devnet/people';
import { genesisHashes } from '@/services/network/genesisHashes';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import type { RouteParamList } from '@/navigation/routes';
import { TransactionReviewScreen } from './TransactionReviewScreen';

/**
 * `map` returns a plain `string[]`; the cast restores that three names give three addresses.
 */
const [alice, bob, carol] = ['alice', 'bob', 'carol'].map((name) => person(name).address) as [
  string,
  string,
  string,
];
const Stack = createNativeStackNavigator<RouteParamList>();

/**
 * A payment of 2,500,000 base units from alice to bob unless a test says otherwise. The spread
 * comes last and is shallow: a new `paymentParams` replaces receiver and amount together, and a
 * test of another type has to set it to `undefined`.
 */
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

/**
 * `index: 1` opens the review with the scanner beneath it, which gives the screen somewhere to
 * return to after a rejection.
 */
async function review(...transactions: Transaction[]) {
  const request = await RemoteSignerService.createSigningRequest(transactions, []);
  useRemoteSignerStore.getState().setPendingRequest(request);
  await render(
    <NavigationContainer
      initialState={{
        index: 1,
        routes: [
          { name: 'SignRequestScanner' },
          // What the request says of its network counts for nothing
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
// Puts back `console.warn` and also the `Alert.alert` that a test may have replaced.
afterEach(() => jest.restoreAllMocks());

// The group holds a payment, an asset transfer and a rekey. ALGO has six decimals, so 2,500,000
// reads `2.500000`; the asset's decimals can't be looked up here, so its 5 stays `5` in base
// units. Carol's address must appear whole, since the third transaction hands her the account.
test('every transaction of a group tells what it moves and what it may cost', async () => {
  const assetTransferParams = { assetIndex: 77, receiver: bob, amount: 5 };
  await review(
    ...assignGroupID([
      build({}),
      build({ type: TransactionType.axfer, paymentParams: undefined, assetTransferParams }),
      build({ rekeyTo: carol, paymentParams: { receiver: alice, amount: 0 } }),
    ]),
  );
  // `getByText` throws unless exactly one element matches, so a text that appears twice fails the
  // test as much as a missing one.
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
    expect(screen.getByText(text)).toBeOnTheScreen();
});

// The argument goes in as bytes and has to come out as the readable `withdraw`, and the close-out
// as words and not as a number.
test('a call’s full details hold all that it carries, without a network', async () => {
  await review(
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
  for (const text of ['Application ID', 'Leave an application', 'withdraw', carol])
    expect(screen.getByText(text)).toBeOnTheScreen();
});

test('a rejected request is forgotten', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  await review(build({}));
  await fireEvent.press(screen.getByRole('button', { name: 'Reject' }));
  // The mocked alert answers nothing by itself, so pressing Reject alone must leave the request in
  // place.
  expect(useRemoteSignerStore.getState().pendingRequest).not.toBeNull();
  // The buttons are the third argument of `Alert.alert`, and the second of them confirms. Its
  // handler is called by hand, inside `act` because it changes the store and navigates.
  const [, , buttons] = alert.mock.lastCall!;
  await act(async () => buttons![1]!.onPress!());
  expect(useRemoteSignerStore.getState().pendingRequest).toBeNull();
  expect(screen.getByText('Scanner')).toBeOnTheScreen();
});
