import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { findKeyHolder } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import {
  getNetworkDisplayName,
  joinNetworkNames,
  type NetworkId,
} from '@/services/network/networks';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { describeUntil, readSigningKeys } from '@/services/transactions/check/signingKeys';

export interface PhraseUse {
  /** Networks where, as far as known, the account's own key signs or may do so soon. */
  opensOn: NetworkId[];
  /** Whether another key was last known to sign, which may still be so on a network that did not respond. */
  mayBeRekeyed: boolean;
  /** Explains which other keys sign for the account on the other networks, and what may still change. */
  otherKeys: string[];
  /** Warnings about networks that did not respond. */
  unansweredWarnings: string[];
}

/** Finds out on which networks an account's recovery phrase can be used, and which keys are needed on the others. */
export async function describePhraseUse(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<PhraseUse> {
  const [[keys = []], wallet] = await Promise.all([
    readSigningKeys([address], networkIds),
    readWallet().catch(() => null),
  ]);
  const nameOf = (key: string) => nameWithAddress(accountAt(wallet, key) ?? { address: key });
  const secretOf = (key: string) => {
    const keyHolder = wallet && findKeyHolder(wallet, key);
    return !keyHolder || keyHolder.type === AccountType.STANDARD ? 'recovery phrase' : 'key';
  };
  const holders = new Set(keys.flatMap(({ current = address }) => current));
  holders.delete(address);
  const rekeys = [...holders].map((holder) => {
    const networks = keys.flatMap(({ networkId, current }) =>
      current === holder ? networkId : [],
    );
    return `On ${joinNetworkNames(networks)} this account is rekeyed to ${nameOf(holder)}. There it opens with the ${secretOf(holder)} of that account, not with its own.`;
  });
  const account = accountAt(wallet, address);
  const lastKnown = account && lastKnownAuthAddress(account);
  const isCertain = keys.length > 0 && keys.every(({ current }) => current);
  const mayBeRekeyed = !!lastKnown && !isCertain && ![address, ...holders].includes(lastKnown);
  if (mayBeRekeyed)
    rekeys.push(
      `This account was last known to be rekeyed to ${nameOf(lastKnown)}. Where it still is, it opens with the ${secretOf(lastKnown)} of that account, not with its own.`,
    );
  const changes = keys.flatMap(({ networkId, next }) =>
    next.map((key) => {
      const name = getNetworkDisplayName(networkId);
      return key.address === address
        ? `On ${name} the rekey may still be removed${describeUntil(key)}. If that happens, only its own ${secretOf(address)} opens this account.`
        : `On ${name} this account may still be rekeyed to ${nameOf(key.address)}${describeUntil(key)}. If that happens, it opens with the ${secretOf(key.address)} of that account, not with its own.`;
    }),
  );
  return {
    opensOn: keys
      .filter(({ current = address, next }) =>
        [current, ...next.map((key) => key.address)].includes(address),
      )
      .map(({ networkId }) => networkId),
    mayBeRekeyed,
    otherKeys: [...rekeys, ...changes],
    unansweredWarnings: keys.flatMap(({ networkId, current }) =>
      current
        ? []
        : `${getNetworkDisplayName(networkId)} did not answer. If this account is rekeyed there, its phrase does not open it there.`,
    ),
  };
}
