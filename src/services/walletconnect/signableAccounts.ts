import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { readManyRekeys } from '@/services/secure/rekeysByNetwork';
import { findSigners } from '@/services/secure/signers';

/** An account that can be shared with a dApp. */
export interface SignableAccount {
  account: AccountRecord;
  /**
   * Where this wallet can sign for the account. A stranger's key may control it on the other network, and a dApp must not
   * pay to it there.
   */
  networks: NetworkId[];
}

/**
 * The accounts that this wallet can sign for, in the same order. The signer is determined again for each request. Rejects if
 * there seems to be none, but that can't be known now.
 */
export async function getSignableAccounts(
  accounts: readonly AccountRecord[],
): Promise<SignableAccount[]> {
  const rekeyedAddresses = findRekeyedAddresses(
    accounts.filter(({ type }) => type === AccountType.WATCH),
  );
  const found = await Promise.all(
    accounts.map(async (account) => {
      const isCandidate =
        account.type !== AccountType.WATCH || (await rekeyedAddresses).has(account.address);
      return { account, signers: isCandidate ? await findSigners(account.address) : [] };
    }),
  );
  const signable = found.flatMap(({ account, signers }) => {
    const networks = AVAILABLE_NETWORKS.filter((_, i) => signers[i]?.keyHolder);
    return networks.length > 0 ? [{ account, networks }] : [];
  });
  const unknown = found.flatMap(({ signers }) => signers).find(({ failure }) => failure);
  if (signable.length === 0 && unknown) throw unknown.failure;
  return signable;
}

/** A watch account may be rekeyed to a key of this wallet on another network than the current one. */
async function findRekeyedAddresses(accounts: readonly AccountRecord[]): Promise<Set<string>> {
  const addresses = accounts.map(({ address }) => address);
  const rekeys = await readManyRekeys(addresses, AVAILABLE_NETWORKS);
  return new Set(
    addresses.filter((_, i) => rekeys[i]!.some(({ authAddress }) => authAddress !== undefined)),
  );
}
