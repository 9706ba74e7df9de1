import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findFriendByName } from '@/services/friends/friend';
import { settings } from '@/services/preferences/settings';
import { nameWithAddress } from '@/services/keyLoss/dependents';
import { hasMessages } from '@/services/messaging/storage/messageStorage';
import type { AccountRecord } from '@/services/model/types';
import type { AppMode } from '@/services/signer/types';
import type { RestoredAccount } from './readAccounts';
import type { SettingValues } from './settingValues';

/** What a restore changes on this phone beside the keys that it deletes. */
export interface RestoreChanges {
  /** Accounts beside those that are here already; none where there is no wallet yet. */
  newAccounts: AccountRecord[];
  /** Whose messages go, by name and address. What they have sent is nowhere else. */
  lostMail: string[];
  lostFriends: string[];
  /** That of the phone which made the backup, if it isn't this phone's: somebody has to choose. */
  otherMode?: AppMode;
}

export async function findChanges(
  restored: RestoredAccount[],
  { friends: coming = [], appMode }: SettingValues,
): Promise<RestoreChanges> {
  const here = (await readWallet())?.accounts ?? [];
  const accounts = restored.map(({ account }) => account);
  const lostMail: string[] = [];
  for (const account of here) {
    const isGoing = !accountAt({ accounts }, account.address);
    if (isGoing && (await hasMessages(account.address))) lostMail.push(nameWithAddress(account));
  }
  const friends = await settings.friends.load();
  const modeHere = (await settings.appMode.load()) ?? 'wallet';
  return {
    newAccounts:
      here.length > 0
        ? accounts.filter(({ address }) => !accountAt({ accounts: here }, address))
        : [],
    lostMail,
    lostFriends: friends
      .map(({ ilumoName }) => ilumoName)
      .filter((name) => !findFriendByName(coming, name)),
    otherMode: appMode === modeHere ? undefined : appMode,
  };
}
