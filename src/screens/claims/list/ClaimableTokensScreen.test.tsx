import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen } from '@testing-library/react-native';

import type { PageNotice } from '@/components/ui/content/PageNotice';
import { readApprovals } from '@/services/claims/allowances';
import { useClaimableStore } from '@/stores/claimableStore';
import { createWatchWallet } from '~/tests/support/walletFixture';
import { ClaimableTokensScreen } from './ClaimableTokensScreen';

jest.mock('@/services/claims/allowances');

const mockNotice = jest.fn((_: Parameters<typeof PageNotice>[0]) => null);
jest.mock('@/components/ui/content/PageNotice', () => ({
  PageNotice: (props: Parameters<typeof PageNotice>[0]) => mockNotice(props),
}));

const Stack = createNativeStackNavigator();

test('an earlier failure on the home screen is not shown while the list is loading', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  jest.mocked(readApprovals).mockRejectedValueOnce(new Error('503'));
  await useClaimableStore.getState().fetchApprovals(address);

  let fail = (_: Error) => {};
  jest.mocked(readApprovals).mockImplementation(() => new Promise((_, reject) => (fail = reject)));
  await render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="ClaimableTokens" component={ClaimableTokensScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  expect(screen.getByText('Loading claimable tokens...')).toBeOnTheScreen();
  expect(mockNotice).not.toHaveBeenCalled();
  await act(async () => fail(new Error('503')));
  expect(mockNotice).toHaveBeenCalled();
});
