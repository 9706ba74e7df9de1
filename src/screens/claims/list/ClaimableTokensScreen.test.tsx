import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen, waitFor } from '@testing-library/react-native';

import type { PageNotice } from '@/components/ui/content/PageNotice';
import { describeApprovals, readApprovals } from '@/services/claims/allowances';
import { useClaimableStore } from '@/stores/claimableStore';
import { createWatchWallet } from '~/tests/support/walletFixture';
import { ClaimableTokensScreen } from './ClaimableTokensScreen';

jest.mock('@/services/claims/allowances');

const mockNotice = jest.fn((_: Parameters<typeof PageNotice>[0]) => null);
jest.mock('@/components/ui/content/PageNotice', () => ({
  PageNotice: (props: Parameters<typeof PageNotice>[0]) => mockNotice(props),
}));

const Stack = createNativeStackNavigator();
const open = () =>
  render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="ClaimableTokens" component={ClaimableTokensScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );

test('an earlier failure on the home screen is not shown while the list is loading', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  jest.mocked(readApprovals).mockRejectedValueOnce(new Error('503'));
  await useClaimableStore.getState().fetchApprovals(address);

  let fail = (_: Error) => {};
  jest.mocked(readApprovals).mockImplementation(() => new Promise((_, reject) => (fail = reject)));
  await open();
  expect(screen.getByText('Loading claimable tokens...')).toBeOnTheScreen();
  expect(mockNotice).not.toHaveBeenCalled();
  await act(async () => fail(new Error('503')));
  expect(mockNotice).toHaveBeenCalled();
});

test('a list that could not be loaded in a tunnel appears after it, and its notice stays until then', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  jest.spyOn(console, 'error').mockReturnValue();
  await createWatchWallet(1);
  jest.mocked(describeApprovals).mockResolvedValue([]);
  const read = jest.mocked(readApprovals).mockReset();
  let answer = { resolve: (_: []) => {}, reject: (_: Error) => {} };
  read.mockImplementation(() => new Promise((resolve, reject) => (answer = { resolve, reject })));
  await open();
  for (const count of [1, 2, 3]) {
    await waitFor(() => expect(read).toHaveBeenCalledTimes(count), { timeout: 25_000 });
    await act(() => jest.advanceTimersByTimeAsync(30_000)); // slow, too: another request could fail after this one
    expect(read).toHaveBeenCalledTimes(count);
    expect(screen.queryByText('Loading claimable tokens...') !== null).toBe(count === 1);
    mockNotice.mockClear();
    await act(async () => (count < 3 ? answer.reject(new Error('lost')) : answer.resolve([])));
  }
  await waitFor(() => expect(mockNotice.mock.lastCall?.[0].title).toBe('No Claimable Tokens'));
  jest.useRealTimers();
});
