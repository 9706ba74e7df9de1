import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { act, renderHook } from '@testing-library/react-native';

import { Alert } from 'react-native';

import { standardAccount } from '~/tests/support/storedAccounts';
import { generalStorage } from '@/platform/storage/generalStorage';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { newWallet } from '@/services/accounts/record/newRecords';
import { getStorageKeys } from '@/services/messaging/storage/messageStorage';
import { rekeyedAccount, watchKind, withKind } from '@/services/model/ownAccount';
import { NetworkService } from '@/services/network/NetworkService';
import { formatAddress } from '@/services/network/names/addressDisplay';
import * as signers from '@/services/secure/signers';
import { changeAccountState } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';
import { useAccountSettings } from './useAccountSettings';

const withKey = standardAccount('a');
const watched = withKind(withKey, watchKind);
const rekey = { authAddress: 'OTHER', canSign: true };

beforeEach(() => void jest.spyOn(console, 'error').mockReturnValue()); // all network requests fail

const navigation = createNavigationContainerRef();
const open = () =>
  renderHook(useAccountSettings, {
    wrapper: ({ children }) => (
      <NavigationContainer ref={navigation}>{children}</NavigationContainer>
    ),
  });

test('the confirmation of a deletion lists everything that is lost with the key', async () => {
  const controlled = rekeyedAccount(
    { ...standardAccount('b'), label: 'Savings' },
    { authAddress: withKey.address, canSign: true },
  );
  const { address } = withKey;
  const wallet = newWallet([{ ...withKey, label: 'Savings' }, controlled]);
  useWalletStore.setState({ wallet });
  await Accounts.storeWallet(wallet);
  const dialog = jest.spyOn(Alert, 'alert').mockReturnValue();
  const { result } = await open();
  // A busy phone handles both taps of a double tap before it renders again
  await act(() => Promise.all([result.current.remove(), result.current.remove()]));
  expect(dialog).toHaveBeenCalledTimes(1);
  expect(dialog.mock.lastCall![1]).toContain(
    'nobody can spend what is in it or in the accounts rekeyed to it any more: Savings (',
  );
  expect(dialog.mock.lastCall![1]).toContain(`delete Savings (${formatAddress(address)})?`);
  expect(dialog.mock.lastCall![1]).not.toContain('messages');
  await generalStorage.setItem(getStorageKeys(address).threads, '{"FRIEND":{}}');
  await act(() => result.current.remove());
  expect(dialog.mock.lastCall![1]).toContain('Its messages are deleted');
});

test('the deletion of a watch account only waits for the networks if this wallet signs for it on one', async () => {
  useWalletStore.setState({ wallet: newWallet([watched]) });
  const dialog = jest.spyOn(Alert, 'alert').mockReturnValue();
  const ask = jest.spyOn(NetworkService.prototype, 'getNodeAccount');
  const { result } = await open();
  await act(() => result.current.remove());
  expect(dialog).toHaveBeenCalled();
  expect(ask).not.toHaveBeenCalled();
  useWalletStore.setState(
    changeAccountState(watched.id, { control: { 'algorand-mainnet': 'signs' } }),
  );
  await act(() => result.current.remove());
  expect(ask).toHaveBeenCalled();
});

test.each([
  ['an account with its key', withKey, true],
  ['a rekeyed account with its key', rekeyedAccount(withKey, rekey), true],
  ['a rekeyed account without its key', rekeyedAccount(watched, rekey), false],
])(
  'the recovery phrase is offered only if the wallet has the key: %s',
  async (_, account, isOffered) => {
    useWalletStore.setState({ wallet: newWallet([account]) });
    const { result } = await open();
    expect(result.current.showRecoveryPhrase !== undefined).toBe(isOffered);
  },
);

test('a watch account can be rekeyed if this wallet signs for it on another network', async () => {
  useWalletStore.setState({ wallet: newWallet([watched]) });
  const findControl = jest.spyOn(signers, 'findControl');
  const dialog = jest.spyOn(Alert, 'alert').mockReturnValue();
  const { result, rerender } = await open();
  const navigate = jest.spyOn(navigation.current!, 'navigate').mockReturnValue();
  await rerender({});
  // A network that does not respond is missing in the result
  findControl.mockResolvedValue({ 'zun-mainnet': 'lost' });
  await act(() => result.current.rekey());
  expect(dialog.mock.lastCall![1]).toContain('could not be looked up');
  findControl.mockResolvedValue({ 'zun-mainnet': 'lost', 'algorand-mainnet': 'lost' });
  await act(() => result.current.rekey());
  expect(dialog.mock.lastCall![0]).toBe('Cannot Rekey Watch Account');
  expect(navigate).not.toHaveBeenCalled();

  findControl.mockResolvedValue({ 'zun-mainnet': 'lost', 'algorand-mainnet': 'signs' });
  await act(() => result.current.rekey());
  expect(navigate).toHaveBeenCalledWith('RekeyAccount', { accountId: watched.id });
});
