import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { findSigner, lastKnownKeyHolder, type Signer } from '@/services/secure/signers';

/** Returns a function that calls `findSigner` and caches its result, unless the network didn't respond. */
export function createSignerLookup(address: string, networkId?: NetworkId): () => Promise<Signer> {
  let lookup: Promise<Signer> | undefined;
  return () =>
    (lookup ??= findSigner(address, networkId).then((signer) => {
      if (signer.failure) lookup = undefined;
      return signer;
    }));
}

/** The dialog is empty until the location is known, so don't wait longer for a slow node. */
const MAX_WAIT_MS = 2_000;

/** Finds out where the key is that signs for the account, in order to show the right way to authorise. */
export const findKeyLocation = async (
  account: AccountRecord,
  lookup: Promise<Signer>,
): Promise<Signer> =>
  (await withTimeLimit(lookup, MAX_WAIT_MS)) ?? (await assumeKeyOnPhone(account)) ?? (await lookup);

/** If the wallet uses no other devices, the key can only be on this phone, whatever the node will respond. */
async function assumeKeyOnPhone(account: AccountRecord): Promise<Signer | undefined> {
  const accounts = await MultiAccountWalletService.getAllAccounts();
  const hasDevices = accounts
    .map(ownAccount)
    .some(({ type }) => type === AccountType.LEDGER || type === AccountType.REMOTE_SIGNER);
  if (hasDevices) return undefined;
  const keyHolder = lastKnownKeyHolder(account, accounts);
  return keyHolder && { keyLocation: 'phone', keyHolder };
}
