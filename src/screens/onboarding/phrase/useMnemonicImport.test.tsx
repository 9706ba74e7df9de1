import { NavigationContainer } from '@react-navigation/native';
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { person } from '~/devnet/people';
import { crashingStores } from '~/tests/support/crashingStores';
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
