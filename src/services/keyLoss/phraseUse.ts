import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findKeyHolder } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { readRekeys } from '@/services/secure/rekeysByNetwork';

export interface PhraseUse {
  /** Networks where, as far as known, the account isn't rekeyed. */
  opensOn: NetworkId[];
  /** Explains which other keys sign for the account on the other networks. */
  otherKeys: string[];
  /** Warnings about networks that did not respond. */
  unansweredWarnings: string[];
}

/** Finds out on which networks an account's recovery phrase can be used, and which keys are needed on the others. */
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
    const secretName =
      !keyHolder || keyHolder.type === AccountType.STANDARD ? 'the recovery phrase' : 'the key';
    return `On ${getNetworkDisplayName(networkId)} this account is rekeyed to ${name}. There it opens with ${secretName} of ${name}, not with its own.`;
  });
  return {
    opensOn: rekeys.flatMap(({ networkId, authAddress }) => (authAddress ? [] : networkId)),
    otherKeys,
    unansweredWarnings: rekeys.flatMap(({ networkId, isUnanswered }) =>
      isUnanswered
        ? `${getNetworkDisplayName(networkId)} did not answer. If this account is rekeyed there, its phrase does not open it there.`
        : [],
    ),
  };
}
