import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { act, render, screen } from '@testing-library/react-native';

import { InScreen } from '~/tests/support/InScreen';
import { createWatchWallet } from '~/tests/support/walletFixture';
import { useWalletStore } from '@/stores/walletStore';
import { NotificationSettingsScreen } from './NotificationSettingsScreen';

test('the header names the account whose notifications are shown, also after another one has become active', async () => {
  const { accounts } = await createWatchWallet(2);
  await render(
    <BottomSheetModalProvider>
      <InScreen>
        <NotificationSettingsScreen />
      </InScreen>
    </BottomSheetModalProvider>,
  );
  const header = () => screen.getByRole('button', { name: /^Account selector/ });
  expect(header()).toHaveAccessibleName(/Account 1/);
  await act(async () => useWalletStore.getState().setActiveAccount(accounts[1]!.id));
  expect(header()).toHaveAccessibleName(/Account 1/);
});
