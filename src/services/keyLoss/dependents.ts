import { type AccountRecord } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { findOpenRekeyings } from '@/services/transactions/send/openPayments';
import { readManyRekeys } from './rekeysByNetwork';

export interface Dependents {
  /** "Pension (ABCD...WXYZ) on Algorand", without the network where it is the same on all. */
  names: string[];
  /** These gave no answer, so there may be more. */
  silent: NetworkId[];
  /** None was asked. */
  isOffline: boolean;
}

/** Which of the accounts are signed for by one of the keys, or will be once a rekeying is confirmed. */
export async function findDependents(
  keys: readonly string[],
  accounts: readonly AccountRecord[],
  networkIds: readonly NetworkId[],
): Promise<Dependents> {
  const others = accounts.filter(({ address }) => !keys.includes(address));
  const addresses = others.map(({ address }) => address);
  const [rekeys, coming] = await Promise.all([
    readManyRekeys(addresses, networkIds),
    Promise.all(addresses.map(findOpenRekeyings)),
  ]);
  const isOneOf = (authAddress?: string) => !!authAddress && keys.includes(authAddress);
  const names = others.flatMap((account, i) => {
    const places = networkIds.filter((networkId) =>
      [...rekeys[i]!, ...coming[i]!].some(
        (rekey) => rekey.networkId === networkId && isOneOf(rekey.authAddress),
      ),
    );
    const name = nameWithAddress(account);
    if (places.length > 0 && places.length < networkIds.length)
      return `${name} on ${places.map(getNetworkDisplayName).join(' and ')}`;
    const isUnknown = rekeys[i]!.every(({ isSilent }) => isSilent);
    return places.length > 0 || (isUnknown && isOneOf(lastKnownAuthAddress(account))) ? name : [];
  });
  const silent = rekeys.flat().flatMap(({ networkId, isSilent }) => (isSilent ? networkId : []));
  return { names, silent: [...new Set(silent)], isOffline: networkIds.length === 0 };
}

/** For questions after which a key is gone: labels repeat, addresses don't. */
export function nameWithAddress(account: AccountRecord): string {
  const [name, address] = [accountName(account), formatAddress(account.address)];
  return name === address ? name : `${name} (${address})`;
}

/** Nothing when all networks answered. A phone that is offline asks none. */
export function describeSilence(silent: readonly NetworkId[], isOffline: boolean): string[] {
  if (isOffline)
    return ['Other accounts may depend on this. An offline phone can’t find that out.'];
  if (silent.length === 0) return [];
  const names = silent.map(getNetworkDisplayName).join(' and ');
  return [`${names} did not answer: there, other accounts may depend on it too.`];
}
