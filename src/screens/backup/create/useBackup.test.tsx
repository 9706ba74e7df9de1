import { act, renderHook, waitFor } from '@testing-library/react-native';

import { people } from '~/devnet/seed/inhabitants';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { rekeyedAccount } from '@/services/model/ownAccount';
import { useBackup } from './useBackup';

test('asks for the PIN if there is a key that the record of an earlier version does not mention', async () => {
  await AccountSecureStorage.storePin('135791');
  const { id } = await Accounts.importStandardAccount({ mnemonic: people.alice.mnemonic });
  const rekey = { authAddress: people.bob.address, canSign: false };
  const account = await Accounts.updateAccountMetadata(id, (found) => ({
    ...rekeyedAccount(found, rekey),
    ownKind: undefined,
    originalOwner: false,
  }));
  const { result } = await renderHook(() => useBackup([account]));
  await act(async () => result.current.start());
  await act(async () => result.current.onPassword('correct horse battery'));
  await waitFor(() => expect(result.current.stage).toBe('pin'));
});
