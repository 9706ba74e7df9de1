import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSigner } from '@/services/secure/signers';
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
  const candidates = accounts.filter(({ type }) => type !== AccountType.WATCH);
  const signable = await Promise.all(
    candidates.map(async (account) => ({ account, networks: await findNetworks(account) })),
  );
  return signable.filter(({ networks }) => networks.length > 0);
}

async function findNetworks(account: AccountRecord): Promise<NetworkId[]> {
  const canSign = await Promise.all(
    AVAILABLE_NETWORKS.map(async (id) => {
      const signer = await withTimeLimit(findSigner(account.address, id), TIMEOUT_MS);
      if (signer) return signer.keyLocation !== 'none';
      return account.type !== AccountType.REKEYED || account.canSign;
    }),
  );
  return AVAILABLE_NETWORKS.filter((_, i) => canSign[i]);
}
