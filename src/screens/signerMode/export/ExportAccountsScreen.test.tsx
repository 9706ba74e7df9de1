/*
 * Imports two accounts, deletes the stored key of one and renders the export screen, which must
 * offer the other alone and have it ticked.
 */
import { render, screen } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { InScreen } from '~/tests/support/InScreen';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';
import { ExportAccountsScreen } from './ExportAccountsScreen';

test('a wallet is not offered accounts whose keys are missing on this signer', async () => {
  // `Promise.all` keeps the order of its input, so the second result is bob's account whichever
  // import ends first.
  const [, missing] = await Promise.all(
    ['alice', 'bob'].map((label) =>
      MultiAccountWalletService.importStandardAccount({ label, mnemonic: person(label).mnemonic }),
    ),
  );
  await AccountSecureStorage.deleteAccount(missing!.id); // as after a move to a new phone
  await useWalletStore.getState().refresh();
  // Without a signer config the screen would show a notice in place of the accounts.
  useRemoteSignerStore.setState({
    signerConfig: { deviceId: 'phone', deviceName: 'Vault', requirePinPerTxn: false },
  });
  await render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <InScreen>
        <ExportAccountsScreen />
      </InScreen>
    </SafeAreaInsetsContext>,
  );
  // Waits until the accounts are drawn. Looking for bob first would prove nothing, as he is also
  // absent from a screen that is still empty.
  expect(await screen.findByRole('checkbox', { name: /alice/ })).toBeChecked();
  expect(screen.queryByRole('checkbox', { name: /bob/ })).toBeNull();
});
