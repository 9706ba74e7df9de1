import { type AccountRecord } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import {
  getNetworkDisplayName,
  joinNetworkNames,
  type NetworkId,
} from '@/services/network/networks';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { describeUntil, readSigningKeys } from '@/services/transactions/check/signingKeys';

export interface Dependents {
  /** For each key, such as "Pension (ABCD...WXYZ) on Algorand", or without the network if this applies to all networks. */
  names: string[][];
  /** What may still change, for example "On Algorand, Pension (ABCD...WXYZ) may still be rekeyed to Savings (…) until 14:03." */
  possible: string[];
  /** Networks that didn't respond, where there may be more such accounts. */
  unansweredNetworks: NetworkId[];
  /** True if no network was asked. */
  isOffline: boolean;
}

/**
 * Finds the other accounts for which each of the keys signs, or may do so soon. One of these keys may also belong to an account
 * that needs another of them.
 */
export async function findDependents(
  keys: readonly string[],
  accounts: readonly AccountRecord[],
  networkIds: readonly NetworkId[],
): Promise<Dependents> {
  const others = accounts.filter(({ address }) => keys.some((key) => key !== address));
  const addresses = others.map(({ address }) => address);
  const signingKeys = await readSigningKeys(addresses, networkIds);
  const namesOf = (key: string) =>
    others.flatMap((account, i) => {
      if (account.address === key) return [];
      const lastKnown = lastKnownAuthAddress(account);
      const rekeyedOn = signingKeys[i]!.flatMap(({ networkId, current = lastKnown }) =>
        current === key ? networkId : [],
      );
      const isRekeyed = networkIds.length > 0 ? rekeyedOn.length > 0 : lastKnown === key;
      if (!isRekeyed) return [];
      const name = nameWithAddress(account);
      return rekeyedOn.length < networkIds.length
        ? `${name} on ${joinNetworkNames(rekeyedOn)}`
        : name;
    });
  const possible = others.flatMap((account, i) =>
    signingKeys[i]!.flatMap(({ networkId, next }) =>
      next
        .filter(({ address }) => address !== account.address && keys.includes(address))
        .map((key) => {
          const holder = accounts.find(({ address }) => address === key.address) ?? key;
          return `On ${getNetworkDisplayName(networkId)}, ${nameWithAddress(account)} may still be rekeyed to ${nameWithAddress(holder)}${describeUntil(key)}. If that happens, only that key signs for it.`;
        }),
    ),
  );
  const unansweredNetworks = networkIds.filter((networkId) =>
    signingKeys.flat().some((key) => key.networkId === networkId && !key.current),
  );
  return {
    names: keys.map(namesOf),
    possible,
    unansweredNetworks,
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
  const names = joinNetworkNames(networkIds);
  return [`${names} did not answer: there, other accounts may depend on it too.`];
}
