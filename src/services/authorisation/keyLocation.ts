import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { LedgerSigningInfo } from '@/services/accounts/ledger/ledgerDetails';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { findKeyHolder, ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { findSigner, lastKnownAuthAddress } from '@/services/secure/signers';

export type KeyLocation =
  | { place: 'phone'; accountId: string }
  | { place: 'ledger'; signer: LedgerSigningInfo }
  | { place: 'remote' };

/** Nobody wants to look at an empty dialog while a node takes its time. */
const PATIENCE = 2_000;

/** Where the key is that signs for the account on the network. Fails with the refusal when nobody can. */
export async function locateKey(
  account: AccountRecord,
  networkId?: NetworkId,
): Promise<KeyLocation> {
  const asked = findSigner(account.address, networkId);
  if (!(await withTimeLimit(asked, PATIENCE))) {
    const accountId = await guessKeyOnPhone(account);
    if (accountId) return { place: 'phone', accountId };
  }
  const { place, holder, refusal } = await asked;
  switch (place) {
    case 'nobody':
      throw new Error(refusal);
    case 'phone':
      return { place, accountId: holder.id };
    case 'ledger':
      return { place, signer: await SecureKeyManager.getLedgerSigningInfo(holder.id) };
    case 'remote':
      return { place };
  }
}

/** In a wallet without other devices the PIN is the only thing to ask for, whatever the node will say. */
async function guessKeyOnPhone(account: AccountRecord): Promise<string | undefined> {
  const accounts = await MultiAccountWalletService.getAllAccounts();
  const hasDevices = accounts
    .map(ownAccount)
    .some(({ type }) => type === AccountType.LEDGER || type === AccountType.REMOTE_SIGNER);
  if (hasDevices) return undefined;
  return findKeyHolder({ accounts }, lastKnownAuthAddress(account) ?? account.address)?.id;
}
