import { NavigationContainer } from '@react-navigation/native';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useEffect } from 'react';

import { person } from '~/devnet/people';
import { crashingStores } from '~/tests/support/crashingStores';
import { renderTabs } from '~/tests/support/renderTabs';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { useMnemonicImport } from './useMnemonicImport';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/stores/auth/AuthProvider', () => ({
  useAuth: () => ({ authState: { hasPin: true } }),
}));

test('a typed phrase brings a key back from a signer phone only after a confirmation', async () => {
  crashingStores();
  await AccountSecureStorage.storePin('314159');
  const { mnemonic } = person('alice');
  const { id } = await Accounts.importStandardAccount({ mnemonic, label: 'Savings' });
  await Accounts.convertStandardToRemoteSigner(id, 'signer');
  const { result } = await renderHook(() => useMnemonicImport(false), {
    wrapper: ({ children }) => <NavigationContainer>{children}</NavigationContainer>,
  });

  const importAndAnswer = async (answer: string) => {
    jest.mocked(showDialog).mockClear();
    await act(async () => {
      const imported = result.current.importPhrase(mnemonic.split(' '), '', () => {});
      await waitFor(() => expect(showDialog).toHaveBeenCalled());
      const [title, text, buttons] = jest.mocked(showDialog).mock.lastCall!;
      expect([title, text]).toEqual(['Key on a Signer Phone', expect.stringContaining('Savings')]);
      buttons!.find((button) => button.text === answer)!.onPress!();
      await imported;
    });
    return AccountSecureStorage.hasKey(id);
  };
  expect(await importAndAnswer('Cancel')).toBe(false);
  expect(await importAndAnswer('Import')).toBe(true);
});

test('after an import from another tab, the settings menu is the only screen of its tab', async () => {
  crashingStores();
  await AccountSecureStorage.storePin('314159');
  let importPhrase: ReturnType<typeof useMnemonicImport>['importPhrase'];
  const Import = () => {
    const { importPhrase: run } = useMnemonicImport(false);
    useEffect(() => void (importPhrase = run));
    return null;
  };
  const Empty = () => null;
  const { navigation, openScreens } = await renderTabs({
    Home: { HomeMain: Empty },
    Settings: { SettingsMain: Empty, AboutScreen: Empty, MnemonicImport: Import },
  });
  await act(async () => navigation.navigate('Settings', { screen: 'AboutScreen', initial: false }));
  await act(async () => navigation.navigate('Home'));
  await act(async () => navigation.navigate('Settings', { screen: 'MnemonicImport' }));
  await act(() => importPhrase(person('bob').mnemonic.split(' '), '', () => {}));
  expect(openScreens('Settings')).toEqual(['SettingsMain']);
});
