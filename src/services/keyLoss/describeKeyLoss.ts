import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey, ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { describeSilence, findDependents } from './dependents';
import { describePhraseUse } from './phraseUse';

/** Whether the phone has a key of the account, also when nobody can tell. Records of earlier versions may not know. */
export const mayHaveKey = async (account: AccountRecord): Promise<boolean> =>
  hasOwnKey(account) || (await AccountSecureStorage.hasKey(account.id).catch(() => true));

/**
 * What goes with an account's key, as sentences for the question before the account is deleted. The phone may hold the only
 * copy, and other accounts may depend on it, each on one network or on all that are asked. A phone that is offline
 * asks none.
 */
export async function describeKeyLoss(
  account: AccountRecord,
  networkIds: readonly NetworkId[],
): Promise<string> {
  const isHere = await mayHaveKey(account);
  if (!isHere && ownAccount(account).type === AccountType.WATCH) return '';

  const accounts = (await readWallet().catch(() => null))?.accounts ?? [];
  const [{ names, silent, isOffline }, phrase] = await Promise.all([
    findDependents([account.address], accounts, networkIds),
    describePhraseUse(account.address, networkIds),
  ]);
  const hasOthers = names.length > 0;
  const list = hasOthers ? `: ${names.join(', ')}` : '';
  const losses: string[] = [];
  if (isHere) {
    const others = hasOthers ? [REKEYED] : [];
    const lost = [...itself(phrase.opensOn, networkIds), ...others].join(' or for ');
    losses.push(
      ['Its key is deleted from this phone.', ...phrase.otherKeys].join(' '),
      ...(lost
        ? [`Without its recovery phrase or a backup, nobody can sign for ${lost} any more${list}.`]
        : []),
    );
  } else if (hasOthers) losses.push(`This wallet can then no longer sign for ${REKEYED}${list}.`);
  losses.push(...describeSilence(silent, isOffline));
  return losses.map((loss) => `\n\n${loss}`).join('');
}

const REKEYED = 'the accounts rekeyed to it';

/** The account itself, as far as its own key signs for it. */
function itself(opensOn: readonly NetworkId[], networkIds: readonly NetworkId[]): string[] {
  if (opensOn.length === networkIds.length) return ['it'];
  return opensOn.length > 0 ? [`it on ${opensOn.map(getNetworkDisplayName).join(' and ')}`] : [];
}
