import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey, ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { joinNetworkNames, type NetworkId } from '@/services/network/networks';
import { type Control, describeMissingKey, lastKnownKeyHolder } from '@/services/secure/signers';
import { describeUnansweredNetworks, findDependents } from './dependents';
import { describePhraseUse, type PhraseUse } from './phraseUse';

/** Whether the account's key is on this phone. True if that can't be found out. */
export const mayHaveKey = async (account: AccountRecord): Promise<boolean> =>
  hasOwnKey(account) || (await AccountSecureStorage.hasKey(account.id).catch(() => true));

/**
 * Explains the consequences of deleting an account, for the confirmation dialog: its key may have no other copy, and
 * other accounts may be rekeyed to it. Pass no networks if the phone is offline. `control` says where this wallet signs
 * for the account, as far as known: nothing is lost with one that it only watches, so no network is asked about that.
 */
export async function describeKeyLoss(
  account: AccountRecord,
  networkIds: readonly NetworkId[],
  control: Partial<Record<NetworkId, Control>>,
): Promise<string> {
  const hasKey = await mayHaveKey(account);
  const accounts = (await readWallet().catch(() => null))?.accounts ?? [];
  if (!hasKey && ownAccount(account).type === AccountType.WATCH) {
    const isSigned =
      Object.values(control).includes('signs') || lastKnownKeyHolder(account, accounts);
    if (!isSigned) return '';
    return toParagraphs((await describePhraseUse(account.address, networkIds)).otherKeys);
  }

  const [{ names: dependents, possible, unansweredNetworks, isOffline }, phrase] =
    await Promise.all([
      findDependents([account.address], accounts, networkIds),
      describePhraseUse(account.address, networkIds),
    ]);
  const names = dependents.flat();
  const hasDependents = names.length > 0;
  const list = hasDependents ? `: ${names.join(', ')}` : '';
  const isMissing = (await describeMissingKey(account)) !== undefined;
  const ownKey = isMissing ? MISSING_KEY : 'Its key is deleted from this phone.';
  const losses = [...(hasKey ? [ownKey] : []), ...phrase.otherKeys];
  if (hasKey) {
    const others = hasDependents ? [REKEYED] : [];
    const lost = [...describeAccount(phrase, networkIds), ...others].join(' or in ');
    if (lost)
      losses.push(
        `Without its recovery phrase or a backup, nobody can spend what is in ${lost} any more${list}.`,
      );
  } else if (hasDependents)
    losses.push(`This wallet can then no longer spend what is in ${REKEYED}${list}.`);
  losses.push(...possible, ...describeUnansweredNetworks(unansweredNetworks, isOffline));
  return toParagraphs(losses);
}

const toParagraphs = (losses: string[]) => losses.map((loss) => `\n\n${loss}`).join('');

const MISSING_KEY =
  "Its key is missing on this phone. Don't erase your old phone: it may hold the only key.";
const REKEYED = 'the accounts rekeyed to it';

/** "it", and where the account's own key signs for it if it doesn't do so everywhere. Empty if it does so nowhere. */
function describeAccount(
  { opensOn, mayBeRekeyed }: PhraseUse,
  networkIds: readonly NetworkId[],
): string[] {
  if (mayBeRekeyed) return ['it elsewhere'];
  if (opensOn.length === networkIds.length) return ['it'];
  return opensOn.length > 0 ? [`it on ${joinNetworkNames(opensOn)}`] : [];
}
