/*
 * Presses the Settings button of the signer's home screen inside real tabs and compares the routes
 * that are then open in the Settings tab. The menu has to be there alone, unless a backup refuses
 * to be removed.
 */
import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { usePreventRemove } from '@react-navigation/native';
import { act, fireEvent, screen } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';

import { renderTabs } from '~/tests/support/renderTabs';
import { createWatchWallet } from '~/tests/support/walletFixture';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { AirgapHomeScreen } from './AirgapHomeScreen';

const Menu = () => null;
/**
 * Blocks its own removal while `isSaved` is exactly `false`; `true` or missing params let it go.
 * The empty callback stops the removal without asking anything.
 */
function Backup({ route }: { route: { params?: { isSaved?: boolean } } }) {
  usePreventRemove(route.params?.isSaved === false, () => {});
  return null;
}

const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeProvider>
    <BottomSheetModalProvider>{children}</BottomSheetModalProvider>
  </ThemeProvider>
);

test('"Settings" opens the menu alone, or a backup that is not saved yet', async () => {
  await createWatchWallet(1);
  const { navigation, openScreens } = await renderTabs(
    {
      Home: { AirgapHome: AirgapHomeScreen },
      Settings: { SettingsMain: Menu, BackupWallet: Backup },
    },
    { wrapper },
  );
  const openSettings = async () => {
    // Goes back to Home but leaves the Settings stack as the step before built it, which is what
    // the press then has to deal with.
    await act(async () => navigation.navigate('Home'));
    await fireEvent.press(await screen.findByRole('button', { name: 'Settings' }));
    return openScreens('Settings');
  };
  expect(await openSettings()).toEqual(['SettingsMain']);
  await act(async () => navigation.navigate('BackupWallet', { isSaved: true }));
  expect(await openSettings()).toEqual(['SettingsMain']);
  // Has to be the last case: this backup stays on the stack and would show up in any later check.
  await act(async () => navigation.navigate('BackupWallet', { isSaved: false }));
  expect(await openSettings()).toEqual(['SettingsMain', 'BackupWallet']);
});
