import { act, render, screen } from '@testing-library/react-native';

import { NetworkService } from '@/services/network/NetworkService';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { HealthDot } from './HealthDot';

test('turns green by itself when the connection is back, and then asks no more', async () => {
  jest.useFakeTimers();
  const answer = (isUp: boolean) => ({
    isConnected: isUp,
    indexerHealth: isUp,
    lastSync: Date.now(),
    algodHeight: 1,
  });
  const check = jest
    .spyOn(NetworkService.prototype, 'checkNetworkHealth')
    .mockImplementationOnce(async () => answer(false))
    .mockImplementation(async () => answer(true));
  const later = () => act(() => jest.advanceTimersByTimeAsync(20_000));
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <HealthDot />
    </ThemeContext.Provider>,
  );
  await later();
  screen.getByLabelText('Not connected');
  await later();
  screen.getByLabelText('Connected');
  await later();
  expect(check).toHaveBeenCalledTimes(2);
  jest.useRealTimers();
});
