import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';

import * as claims from '@/services/claims/allowances';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { Allowances } from './ClaimableBanner';

jest.mock('@/services/claims/allowances');

afterEach(() => jest.useRealTimers());

test('what can be claimed is announced once the service is back', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  jest.mocked(claims.readApprovals).mockRejectedValueOnce(new Error('503')).mockResolvedValue([]);
  jest.mocked(claims.describeApprovals).mockResolvedValue([{ id: '1' } as ClaimableItem]);
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NavigationContainer>
        <Allowances address="ALICE" isRefreshing={false} />
      </NavigationContainer>
    </ThemeContext.Provider>,
  );
  expect(screen.queryByText(/to claim/)).toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(screen.getByText('You have 1 token to claim')).toBeOnTheScreen();
});
