/*
 * Runs the hook with the account service and the wallet store, puts it straight into the
 * confirmation phase, then deletes the account and expects an error step in place of the code.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';

import { person } from '~/devnet/people';
import { InScreen } from '~/tests/support/InScreen';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { useKeyImport } from './useKeyImport';

/**
 * The hook calls useAuth, so it has to render beneath the provider.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <InScreen>
    <AuthProvider>{children}</AuthProvider>
  </InScreen>
);

test('the confirmation code is hidden when its key is deleted, or the wallet would delete the last copy', async () => {
  jest.spyOn(console, 'log').mockReturnValue();
  // A second account that stays, so the error has to come from the deleted address and not from an
  // empty wallet.
  await Accounts.importStandardAccount({ mnemonic: person('bob').mnemonic });
  const account = await Accounts.importStandardAccount({ mnemonic: person('alice').mnemonic });
  // The hook looks for the account in the store, so the store must list it before the confirmation
  // phase begins.
  await useWalletStore.getState().refresh();
  const { result } = await renderHook(useKeyImport, { wrapper });
  await act(() =>
    result.current.goTo({ phase: 'displaying_confirmation', account, code: 'signed' }),
  );
  // Shows that the code was visible before, so the error below is the result of the deletion.
  expect(result.current.step.phase).toBe('displaying_confirmation');
  await act(() => useWalletStore.getState().deleteAccount(account.id)); // in the other tab
  expect(result.current.step).toMatchObject({
    phase: 'error',
    error: expect.stringContaining('deleted from this phone'),
  });
});
