import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { findSigner } from '@/services/secure/signers';

/** The accounts that may be offered to a dApp, in their order. Who signs is settled with each request. */
export async function getSignableAccounts(
  accounts: readonly AccountRecord[],
): Promise<AccountRecord[]> {
  const isSignable = await Promise.all(accounts.map(canSignSomewhere));
  return accounts.filter((_, i) => isSignable[i]);
}

async function canSignSomewhere(account: AccountRecord): Promise<boolean> {
  if (account.type !== AccountType.REKEYED) return account.type !== AccountType.WATCH;
  if (account.canSign) return true;
  // The record tells of one network only
  const signers = await Promise.all(
    AVAILABLE_NETWORKS.map((id) => findSigner(account.address, id)),
  );
  return signers.some(({ keyLocation }) => keyLocation !== 'none');
}
