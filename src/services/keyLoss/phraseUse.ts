import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findKeyHolder } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { readRekeys } from './rekeysByNetwork';

export interface PhraseUse {
  /** Where no other key is known to sign for the account. */
  opensOn: NetworkId[];
  /** What opens the account where its own phrase does not. */
  otherKeys: string[];
  /** Networks that did not answer. */
  silences: string[];
}

/** Where an account's recovery phrase opens it, and what does elsewhere, for whoever writes it down or deletes its key. */
export async function describePhraseUse(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<PhraseUse> {
  const [rekeys, wallet] = await Promise.all([
    readRekeys(address, networkIds),
    readWallet().catch(() => null),
  ]);
  const otherKeys = rekeys.flatMap(({ networkId, authAddress }) => {
    if (!authAddress) return [];
    const name = accountName(accountAt(wallet, authAddress) ?? { address: authAddress });
    const keyHolder = wallet && findKeyHolder(wallet, authAddress);
    const opener =
      !keyHolder || keyHolder.type === AccountType.STANDARD ? 'the recovery phrase' : 'the key';
    return `On ${getNetworkDisplayName(networkId)} this account is rekeyed to ${name}. There it opens with ${opener} of ${name}, not with its own.`;
  });
  return {
    opensOn: rekeys.flatMap(({ networkId, authAddress }) => (authAddress ? [] : networkId)),
    otherKeys,
    silences: rekeys.flatMap(({ networkId, isSilent }) =>
      isSilent
        ? `${getNetworkDisplayName(networkId)} did not answer. If this account is rekeyed there, its phrase does not open it there.`
        : [],
    ),
  };
}
