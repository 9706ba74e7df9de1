import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findFriendByName, type Friend } from '@/services/friends/friend';
import { settings } from '@/services/preferences/settings';
import { nameWithAddress } from '@/services/network/names/accountName';
import { hasMessages } from '@/services/messaging/storage/messageStorage';
import type { AccountRecord } from '@/services/model/types';
import type { AppMode } from '@/services/signer/types';
import { keepAppearances } from './appearance';
import { isKeyOnPhone } from './existingKeys';
import type { RestoredAccount } from './readAccounts';
import type { SettingValues } from './settingValues';

/** What a restore would change on this phone. Deleted keys are in `LostKeys`. */
export interface RestoreChanges {
  /** Accounts that aren't on this phone yet. Empty if there is no wallet yet. */
  newAccounts: AccountRecord[];
  /** Accounts of this phone whose keys are only in the backup, for example because they were moved to a signer phone. */
  newKeys: AccountRecord[];
  /** Accounts whose messages are deleted, by name and address. Sent messages can't be loaded again. */
  lostMessages: string[];
  lostFriends: string[];
  /** Friends to whom the backup gives another address, with this address. Payments to them would go there. */
  movedFriends: Friend[];
  /** The backup's mode (wallet or signer), if it differs from this phone's. The user then has to choose. */
  otherMode?: AppMode;
}

export async function findChanges(
  restored: RestoredAccount[],
  { friends: restoredFriends = [], appMode }: SettingValues,
): Promise<RestoreChanges> {
  const currentAccounts = (await readWallet())?.accounts ?? [];
  const accounts = keepAppearances(
    restored.map(({ account }) => account),
    currentAccounts,
  );
  const newKeys: AccountRecord[] = [];
  for (const { account, secretKey } of restored) {
    const current = secretKey && accountAt({ accounts: currentAccounts }, account.address);
    if (current && !(await isKeyOnPhone(current))) newKeys.push(current);
  }
  const lostMessages: string[] = [];
  for (const account of currentAccounts) {
    const isRemoved = !accountAt({ accounts }, account.address);
    if (isRemoved && (await hasMessages(account.address)))
      lostMessages.push(nameWithAddress(account));
  }
  const friends = await settings.friends.load();
  const currentMode = (await settings.appMode.load()) ?? 'wallet';
  return {
    newAccounts:
      currentAccounts.length > 0
        ? accounts.filter(({ address }) => !accountAt({ accounts: currentAccounts }, address))
        : [],
    newKeys,
    lostMessages,
    lostFriends: friends
      .map(({ ilumoName }) => ilumoName)
      .filter((name) => !findFriendByName(restoredFriends, name)),
    movedFriends: restoredFriends.filter(({ ilumoName, address }) => {
      const current = findFriendByName(friends, ilumoName);
      return current && current.address !== address;
    }),
    otherMode: appMode === currentMode ? undefined : appMode,
  };
}
