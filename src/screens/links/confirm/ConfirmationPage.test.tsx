import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import type { UnifiedTransactionAuthModalProps } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import type { RouteParamList } from '@/navigation/routes';
import * as dialogs from '@/platform/dialogs/dialogs';
import type { SigningRequest } from '@/services/transactions/types';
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

const Page = () => (
  <ConfirmationPage
    title="Application Call"
    action="Execute"
    modal={{ title: '', message: '' }}
    fee={{ token: 'ZUN' }}
    prepare={() => ({ type: 'appl' }) as SigningRequest}
    describeSuccess={() => 'Done'}
  >
    <Text>Content</Text>
  </ConfirmationPage>
);

test('a call that was made can not be made again, though a dApp’s request has opened above it', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  const showDialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Main">{() => null}</Stack.Screen>
        <Stack.Screen name="AppCallConfirm" component={Page} />
        <Stack.Screen name="WalletConnectError">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await act(async () => navigation.dispatch(StackActions.push('AppCallConfirm')));
  await fireEvent.press(execute());
  await act(async () => navigation.dispatch(StackActions.push('WalletConnectError')));
  const outcome = { status: 'sent', transactionId: 'ID', isConfirmed: true } as const;
  await act(async () => modal.onComplete(true, { success: true, outcome }));
  expect(execute()).toBeDisabled();

  const [, , buttons] = showDialog.mock.lastCall!;
  await act(async () => buttons![0]!.onPress!());
  expect(routes()).toEqual(['Main', 'WalletConnectError']);
});
