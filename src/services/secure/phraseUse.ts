/*
 * Works out on which networks an account's recovery phrase fails to open it because another key
 * signs there. Rekey states and the stored wallet are read side by side, and each known rekey
 * becomes a sentence about the key that does open the account. The wallet only supplies names and
 * key types, so an unreadable one doesn't stop the answer.
 */
import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findKeyHolder } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { readRekeys } from './rekeysByNetwork';

export interface PhraseUse {
  /** No network is known where another key signs for the account. */
  isMasterKey: boolean;
  notes: string[];
}

/** Where an account's recovery phrase does not open it, and what does, for whoever writes it down. */
export async function describePhraseUse(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<PhraseUse> {
  const [rekeys, wallet] = await Promise.all([
    readRekeys(address, networkIds),
    readWallet().catch(() => null),
  ]);
  const notes = rekeys.flatMap(({ networkId, authAddress, isSilent }) => {
    const network = getNetworkDisplayName(networkId);
    if (isSilent) {
      return `${network} did not answer. If this account is rekeyed there, its phrase does not open it there.`;
    }
    if (!authAddress) return [];
    const name = accountName(accountAt(wallet, authAddress) ?? { address: authAddress });
    const holder = wallet && findKeyHolder(wallet, authAddress);
    // A Ledger holder gives "the key". A holder that isn't found, also when the wallet is null,
    // counts as one with a phrase.
    const opener =
      !holder || holder.type === AccountType.STANDARD ? 'the recovery phrase' : 'the key';
    return `On ${network} this account is rekeyed to ${name}. There it opens with ${opener} of ${name}, not with this one.`;
  });
  // A network that gave no auth address doesn't make this false, so true is no proof that the
  // account isn't rekeyed.
  return { isMasterKey: !rekeys.some(({ authAddress }) => authAddress), notes };
}
