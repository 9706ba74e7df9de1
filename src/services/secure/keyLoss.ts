import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey, ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { readManyRekeys } from './rekeysByNetwork';
import { lastKnownAuthAddress } from './signers';

/** Whether the phone has a key of the account, also when nobody can tell. Records of earlier versions may not know. */
export const mayHaveKey = async (account: AccountRecord): Promise<boolean> =>
  hasOwnKey(account) || (await AccountSecureStorage.hasKey(account.id).catch(() => true));

/**
 * What goes with an account's key, as sentences for the question before the account is deleted. The phone may hold the only
 * copy, and other accounts may depend on it, each on one network or on all that are asked.
 */
export async function describeKeyLoss(
  account: AccountRecord,
  networkIds: readonly NetworkId[],
): Promise<string> {
  const isHere = await mayHaveKey(account);
  if (!isHere && ownAccount(account).type === AccountType.WATCH) return '';

  const { dependents, silent } = await findDependents(account.address, networkIds);
  const others = dependents.length > 0 && `what is rekeyed to it (${dependents.join(', ')})`;
  const losses: string[] = [];
  if (isHere) {
    const lost = others ? `it, or for ${others},` : 'it';
    losses.push(
      `Its key is deleted from this phone. Without its recovery phrase or a backup, nobody can sign for ${lost} any more.`,
    );
  } else if (others) losses.push(`This wallet can then no longer sign for ${others}.`);
  if (silent.length > 0) {
    const names = silent.map(getNetworkDisplayName).join(' and ');
    losses.push(`${names} did not answer: there, other accounts may depend on it too.`);
  }
  return losses.map((loss) => `\n\n${loss}`).join('');
}

async function findDependents(address: string, networkIds: readonly NetworkId[]) {
  const wallet = await readWallet().catch(() => null);
  const others = (wallet?.accounts ?? []).filter((account) => account.address !== address);
  const addresses = others.map((account) => account.address);
  const answers = await readManyRekeys(addresses, networkIds);
  const dependents = others.flatMap((account, i) => {
    const rekeys = answers[i]!;
    const places = rekeys.filter(({ authAddress }) => authAddress === address);
    const name = accountName(account);
    if (places.length > 0 && places.length < networkIds.length) {
      return `${name} on ${getNetworkDisplayName(places[0]!.networkId)}`;
    }
    const wasLast =
      rekeys.every(({ isSilent }) => isSilent) && lastKnownAuthAddress(account) === address;
    return places.length > 0 || wasLast ? name : [];
  });
  const silent = answers.flat().flatMap(({ networkId, isSilent }) => (isSilent ? networkId : []));
  return { dependents, silent: [...new Set(silent)] };
}
