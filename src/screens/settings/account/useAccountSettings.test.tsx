import { NavigationContainer } from '@react-navigation/native';
import { renderHook } from '@testing-library/react-native';

import { standardAccount } from '~/tests/support/storedAccounts';
import { newWallet } from '@/services/accounts/record/newRecords';
import { rekeyedAccount, watchKind, withKind } from '@/services/model/ownAccount';
import { useWalletStore } from '@/stores/walletStore';
import { useAccountSettings } from './useAccountSettings';

const withKey = standardAccount('a');
const watched = withKind(withKey, watchKind);
const rekey = { authAddress: 'OTHER', canSign: true };

test.each([
  ['an account with its key', withKey, true],
  ['a rekeyed account with its key', rekeyedAccount(withKey, rekey), true],
  ['a rekeyed account without', rekeyedAccount(watched, rekey), false],
])('the recovery phrase of %s', async (_, account, isOffered) => {
  useWalletStore.setState({ wallet: newWallet([account]) });
  const { result } = await renderHook(useAccountSettings, {
    wrapper: ({ children }) => <NavigationContainer>{children}</NavigationContainer>,
  });
  expect(result.current.showRecoveryPhrase !== undefined).toBe(isOffered);
});
