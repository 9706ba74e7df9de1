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
  /** For example "Pension (ABCD...WXYZ) on Algorand", or without the network if this applies to all networks. */
  names: string[];
  /** What may still change, for example "On Algorand, Pension (ABCD...WXYZ) may still be rekeyed to Savings (…) until 14:03." */
  possible: string[];
  /** Networks that didn't respond, where there may be more such accounts. */
  unansweredNetworks: NetworkId[];
  /** True if no network was asked. */
  isOffline: boolean;
}

/** Finds the accounts for which one of the keys signs, or may do so soon. */
export async function findDependents(
  keys: readonly string[],
  accounts: readonly AccountRecord[],
  networkIds: readonly NetworkId[],
): Promise<Dependents> {
  const others = accounts.filter(({ address }) => !keys.includes(address));
  const addresses = others.map(({ address }) => address);
  const signingKeys = await readSigningKeys(addresses, networkIds);
  const names = others.flatMap((account, i) => {
    const rekeyedOn = signingKeys[i]!.flatMap(({ networkId, current }) =>
      current && keys.includes(current) ? networkId : [],
    );
    const name = nameWithAddress(account);
    if (rekeyedOn.length > 0 && rekeyedOn.length < networkIds.length)
      return `${name} on ${joinNetworkNames(rekeyedOn)}`;
    const lastKnown = lastKnownAuthAddress(account);
    const isUnknown = signingKeys[i]!.every(({ current }) => !current);
    return rekeyedOn.length > 0 || (isUnknown && lastKnown && keys.includes(lastKnown)) ? name : [];
  });
  const possible = others.flatMap((account, i) =>
    signingKeys[i]!.flatMap(({ networkId, next }) =>
      next
        .filter(({ address }) => keys.includes(address))
        .map((key) => {
          const holder = accounts.find(({ address }) => address === key.address) ?? key;
          return `On ${getNetworkDisplayName(networkId)}, ${nameWithAddress(account)} may still be rekeyed to ${nameWithAddress(holder)}${describeUntil(key)}. Then only that key signs for it.`;
        }),
    ),
  );
  const unansweredNetworks = networkIds.filter((networkId) =>
    signingKeys.flat().some((key) => key.networkId === networkId && !key.current),
  );
  return { names, possible, unansweredNetworks, isOffline: networkIds.length === 0 };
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
