import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { Text, View } from 'react-native';

import { WaitingCard } from '@/components/signing/outcome/WaitingCard';
import type { UnifiedTransactionAuthModalProps } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import type { RouteParamList } from '@/navigation/routes';
import * as dialogs from '@/platform/dialogs/dialogs';
import { HigherFeeError } from '@/services/transactions/create/fees';
import * as accountState from '@/services/transactions/check/accountState';
import * as finishing from '@/services/transactions/send/finishTransaction';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { deferred } from '~/tests/support/walletFixture';
import { ConfirmationPage } from './ConfirmationPage';

let modal: UnifiedTransactionAuthModalProps;
jest.mock('@/components/signing/transaction/UnifiedTransactionAuthModal', () => ({
  UnifiedTransactionAuthModal: (props: typeof modal) => {
    modal = props;
    return null;
  },
}));

const Stack = createNativeStackNavigator<RouteParamList>();
const navigation = createNavigationContainerRef<RouteParamList>();
const routes = () => navigation.getRootState()!.routes.map(({ name }) => name);
const execute = () => screen.getByRole('button', { name: 'Execute', includeHiddenElements: true });

const choose = (text: string) =>
  act(async () => {
    const [, , buttons] = showDialog.mock.lastCall!;
    buttons.find((button: dialogs.DialogButton) => button.text === text).onPress();
  });
const fee = { cost: 1000n, text: '', networkId: 'zun-mainnet', isMinimum: true } as const;
const setHigherCost = jest.fn();

const call = { type: 'appl', account: { address: 'A' }, applParams: {} } as SigningRequest;
let request = call;

const Page = () => (
  <ConfirmationPage
    title="Application Call"
    action="Execute"
    modal={{ title: '', message: '' }}
    fee={{ ...fee, setHigherCost }}
    transactions={[]}
    prepare={() => request}
    describeSuccess={() => 'Done'}
  >
    <Text>Content</Text>
  </ConfirmationPage>
);

let showDialog: jest.SpyInstance;

beforeEach(async () => {
  request = call;
  jest.spyOn(console, 'warn').mockReturnValue();
  showDialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Main">{() => null}</Stack.Screen>
        <Stack.Screen name="AppCallConfirm" component={Page} />
        <Stack.Screen name="WalletConnectError">{() => null}</Stack.Screen>
      </Stack.Navigator>
      <View testID="root">
        <WaitingCard />
      </View>
    </NavigationContainer>,
  );
  await act(async () => navigation.dispatch(StackActions.push('AppCallConfirm')));
  await fireEvent.press(execute());
});

test('a sent call cannot be sent again, even if another screen has opened above this one', async () => {
  await act(async () => navigation.dispatch(StackActions.push('WalletConnectError')));
  const outcome = { status: 'confirmed', transactionId: 'ID' } as const;
  await act(async () => modal.onComplete(true, { success: true, outcome }));
  expect(execute()).toBeDisabled();

  await choose('OK');
  expect(routes()).toEqual(['Main', 'WalletConnectError']);
});

test('a call that was made earlier is only repeated after "Send Again"', async () => {
  const outcome = { status: 'confirmed', isEarlier: true, transactionId: 'ID', sentAt: 0 };
  const complete = () =>
    act(async () => modal.onComplete(false, { success: false, outcome } as SigningResult));
  await complete();
  await choose('Cancel');
  expect(modal.visible).toBe(false);
  await fireEvent.press(execute());
  await complete();
  await choose('Send Again');
  expect(modal.request).toMatchObject({ type: 'appl', repeats: 'ID' });
});

test('whoever tries again after an unclear outcome finishes that call, also from the page itself', async () => {
  const outcome = { status: 'unknown', transactionId: 'ID' } as const;
  await act(async () => modal.onComplete(false, { success: false, outcome }));
  const sent = { status: 'confirmed', transactionId: 'ID', sentAt: 0 } as const;
  const finish = jest.spyOn(finishing, 'finishTransaction').mockResolvedValue(sent);
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  expect(finish.mock.lastCall![0]).toBe('ID');
  expect(modal.request).toBeNull();
  expect(execute()).toBeDisabled();
});

test('the waiting card belongs to this page, as iOS shows none that is opened from below a sheet', async () => {
  const outcome = { status: 'unknown', transactionId: 'ID' } as const;
  await act(async () => modal.onComplete(false, { success: false, outcome }));
  const finished = deferred<SendOutcome>();
  jest.spyOn(finishing, 'finishTransaction').mockReturnValue(finished.promise);
  await choose('Try Again');
  const find = { includeHiddenElements: true };
  expect(await screen.findByText('Finishing', find)).toBeOnTheScreen();
  expect(within(screen.getByTestId('root', find)).queryByText('Finishing', find)).toBeNull();
  await act(async () => finished.resolve(outcome));
  expect(screen.queryByText('Finishing', find)).toBeNull();
});

test('an account that is still coming online can go offline afterwards, and only once', async () => {
  await act(async () => modal.onCancel());
  request = { ...call, type: 'keyreg', keyregParams: { address: 'A', nonParticipation: false } };
  const isOffline = jest.spyOn(accountState, 'isRegistered').mockResolvedValue(false);
  await fireEvent.press(execute());
  const earlier = { transactionId: 'ONLINE', sentAt: Date.now(), isEarlier: true } as const;
  const outcome = { ...earlier, status: 'overtaken' } as const;
  await act(async () => modal.onComplete(false, { success: false, outcome }));
  expect(showDialog.mock.lastCall![0]).toBe('Not Sent');
  expect(execute()).toBeEnabled();

  isOffline.mockResolvedValue(true);
  await fireEvent.press(execute());
  expect(showDialog.mock.lastCall![0]).toBe('Nothing to Do');
  expect(modal.request).toBeNull();
  await choose('OK');
  expect(routes()).toEqual(['Main']);
});

test('the shown fee is the maximum, and a higher one is shown before it is authorised', async () => {
  expect(modal.request?.maxCost).toBe(fee.cost);
  const error = new HigherFeeError(2500n);
  await act(async () => modal.onComplete(false, { success: false, error }));
  expect(setHigherCost).toHaveBeenCalledWith(2500n);
  expect(showDialog.mock.lastCall![1]).toContain('0.002500 ZUN');
  expect(execute()).toBeEnabled();
});
