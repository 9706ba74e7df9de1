import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { readManyRekeys } from '@/services/secure/rekeysByNetwork';
import { findSigner, lastKnownKeyHolder } from '@/services/secure/signers';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** An account that can be shared with a dApp. */
export interface SignableAccount {
  account: AccountRecord;
  /**
   * Where this wallet can sign for the account. A stranger's key may control it on the other network, and a dApp must not
   * pay to it there.
   */
  networks: NetworkId[];
}

const TIMEOUT_MS = 5_000;

/** The accounts that this wallet can sign for, in the same order. The signer is determined again for each request. */
export async function getSignableAccounts(
  accounts: readonly AccountRecord[],
): Promise<SignableAccount[]> {
  const rekeyedAddresses = findRekeyedAddresses(
    accounts.filter(({ type }) => type === AccountType.WATCH),
  );
  const signable = await Promise.all(
    accounts.map(async (account) => {
      const isCandidate =
        account.type !== AccountType.WATCH || (await rekeyedAddresses).has(account.address);
      return { account, networks: isCandidate ? await findNetworks(account, accounts) : [] };
    }),
  );
  return signable.filter(({ networks }) => networks.length > 0);
}

/** A watch account may be rekeyed to a key of this wallet on another network than the current one. */
async function findRekeyedAddresses(accounts: readonly AccountRecord[]): Promise<Set<string>> {
  const addresses = accounts.map(({ address }) => address);
  const rekeys = await readManyRekeys(addresses, AVAILABLE_NETWORKS);
  return new Set(
    addresses.filter((_, i) => rekeys[i]!.some(({ authAddress }) => authAddress !== undefined)),
  );
}

async function findNetworks(
  account: AccountRecord,
  accounts: readonly AccountRecord[],
): Promise<NetworkId[]> {
  const canSign = await Promise.all(
    AVAILABLE_NETWORKS.map(async (id) => {
      const signer = await withTimeLimit(findSigner(account.address, id), TIMEOUT_MS);
      return !!(signer ? signer.keyHolder : lastKnownKeyHolder(account, accounts));
    }),
  );
  return AVAILABLE_NETWORKS.filter((_, i) => canSign[i]);
}
