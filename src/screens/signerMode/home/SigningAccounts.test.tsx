/*
 * Fills the wallet store with five kinds of account, renders the list and checks which of them
 * appear and which carry the Ledger tag.
 */
import { render, screen } from '@testing-library/react-native';

import { rekeyedAccount } from '@/services/model/ownAccount';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { SigningAccounts } from './SigningAccounts';

test('lists the accounts whose key is on this phone or on a Ledger', async () => {
  // The address differs from the label, so a search for the label's exact text can't match an
  // address instead.
  const account = (label: string, type: string) =>
    ({ id: label, address: `ADDRESS OF ${label}`, label, type }) as AccountRecord;
  // The account is rekeyed to a key that can't sign here, yet it must still be listed, because its
  // own key is on the phone.
  const rekey = { authAddress: 'OTHER', canSign: false };
  const accounts = [
    account('Own', 'standard'),
    rekeyedAccount(account('Rekeyed', 'standard'), rekey),
    account('Cold', 'ledger'),
    account('Seen', 'watch'),
    account('Far', 'remote_signer'),
  ];
  useWalletStore.setState({ wallet: { accounts } as WalletRecord });
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SigningAccounts onAdd={jest.fn()} />
    </ThemeContext.Provider>,
  );
  expect(screen.getByText('Signing Accounts (3)')).toBeOnTheScreen();
  for (const name of ['Own', 'Rekeyed', 'Cold']) expect(screen.getByText(name)).toBeOnTheScreen();
  // Only "Cold" may have the tag; the rekeyed standard account must not gain one.
  expect(screen.getAllByText('Ledger')).toHaveLength(1);
});
