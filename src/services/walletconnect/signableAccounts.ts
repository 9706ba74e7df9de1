import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { findSigner } from '@/services/secure/signers';

/** The accounts that can be shared with a dApp, in the same order. The signer is determined for each request. */
export async function getSignableAccounts(
  accounts: readonly AccountRecord[],
): Promise<AccountRecord[]> {
  const isSignable = await Promise.all(accounts.map(canSignSomewhere));
  return accounts.filter((_, i) => isSignable[i]);
}

async function canSignSomewhere(account: AccountRecord): Promise<boolean> {
  if (account.type !== AccountType.REKEYED) return account.type !== AccountType.WATCH;
  if (account.canSign) return true;
  // `canSign` only applies to one network
  const signers = await Promise.all(
    AVAILABLE_NETWORKS.map((id) => findSigner(account.address, id)),
  );
  return signers.some(({ keyLocation }) => keyLocation !== 'none');
}
