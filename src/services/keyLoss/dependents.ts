import { type AccountRecord } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { findOpenRekeyings } from '@/services/transactions/send/openPayments';
import { readManyRekeys } from '@/services/secure/rekeysByNetwork';

export interface Dependents {
  /** For example "Pension (ABCD...WXYZ) on Algorand", or without the network if this applies to all networks. */
  names: string[];
  /** Networks that didn't respond, where there may be more such accounts. */
  unansweredNetworks: NetworkId[];
  /** True if no network was asked. */
  isOffline: boolean;
}

/** Finds the accounts that are rekeyed to one of the keys, including rekeyings that aren't confirmed yet. */
export async function findDependents(
  keys: readonly string[],
  accounts: readonly AccountRecord[],
  networkIds: readonly NetworkId[],
): Promise<Dependents> {
  const others = accounts.filter(({ address }) => !keys.includes(address));
  const addresses = others.map(({ address }) => address);
  const [rekeys, pendingRekeys] = await Promise.all([
    readManyRekeys(addresses, networkIds),
    Promise.all(addresses.map(findOpenRekeyings)),
  ]);
  const isOneOf = (authAddress?: string) => !!authAddress && keys.includes(authAddress);
  const names = others.flatMap((account, i) => {
    const rekeyedOn = networkIds.filter((networkId) =>
      [...rekeys[i]!, ...pendingRekeys[i]!].some(
        (rekey) => rekey.networkId === networkId && isOneOf(rekey.authAddress),
      ),
    );
    const name = nameWithAddress(account);
    if (rekeyedOn.length > 0 && rekeyedOn.length < networkIds.length)
      return `${name} on ${rekeyedOn.map(getNetworkDisplayName).join(' and ')}`;
    const isUnknown = rekeys[i]!.every(({ isUnanswered }) => isUnanswered);
    return rekeyedOn.length > 0 || (isUnknown && isOneOf(lastKnownAuthAddress(account)))
      ? name
      : [];
  });
  const unansweredNetworks = rekeys
    .flat()
    .flatMap(({ networkId, isUnanswered }) => (isUnanswered ? networkId : []));
  return {
    names,
    unansweredNetworks: [...new Set(unansweredNetworks)],
    isOffline: networkIds.length === 0,
  };
}

/** Returns warnings about networks that didn't respond, or that the phone is offline. */
export function describeUnansweredNetworks(
  networkIds: readonly NetworkId[],
  isOffline: boolean,
): string[] {
  if (isOffline)
    return ['Other accounts may depend on this. An offline phone can’t find that out.'];
  if (networkIds.length === 0) return [];
  const names = networkIds.map(getNetworkDisplayName).join(' and ');
  return [`${names} did not answer: there, other accounts may depend on it too.`];
}
