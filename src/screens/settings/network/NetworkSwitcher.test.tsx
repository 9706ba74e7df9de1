import { act, render, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';

import { deferred } from '~/tests/support/walletFixture';
import { useNetworkStore } from '@/stores/networkStore';
import { ThemeProvider } from '@/theme/ThemeProvider';
import type { PageSheet } from '@/components/ui/overlays/PageSheet';
import { NetworkSwitcher } from './NetworkSwitcher';

jest.mock('@/components/ui/overlays/PageSheet', () => ({
  PageSheet: ({ isVisible, action }: ComponentProps<typeof PageSheet>) => isVisible && action,
}));

test('shows that the networks are being checked, from its opening until all have answered', async () => {
  const answers = useNetworkStore.getState().availableNetworks.map(() => deferred<void>());
  const remaining = [...answers];
  const refreshNetworkStatus = jest.fn(() => remaining.shift()!.promise);
  useNetworkStore.setState({ refreshNetworkStatus });
  const page = (visible: boolean) => (
    <ThemeProvider>
      <NetworkSwitcher visible={visible} onClose={jest.fn()} />
    </ThemeProvider>
  );
  await render(page(false));
  expect(refreshNetworkStatus).not.toHaveBeenCalled();
  await screen.rerender(page(true));
  const button = () => screen.getByRole('button', { name: 'Check again' });
  for (const answer of answers) {
    expect(button()).toBeBusy();
    await act(async () => answer.resolve());
  }
  expect(button()).not.toBeBusy();
  expect(refreshNetworkStatus).toHaveBeenCalledTimes(answers.length);
});
