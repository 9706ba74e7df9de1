import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { LedgerSigningInfo } from '@/services/accounts/ledger/ledgerDetails';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { findKeyHolder, ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';

export type KeyLocation =
  | { place: 'phone'; accountId?: string }
  | { place: 'ledger'; signer: LedgerSigningInfo }
  | { place: 'remote' };

/** Nobody wants to look at an empty dialog while a node takes its time. */
const PATIENCE = 2_000;

/** Where the key is that signs for the account on the network. */
export async function locateKey(
  account: AccountRecord,
  networkId?: NetworkId,
): Promise<KeyLocation> {
  const [info, accounts] = await Promise.all([
    withTimeLimit(SecureKeyManager.getSigningInfo(account.address, networkId), PATIENCE),
    MultiAccountWalletService.getAllAccounts(),
  ]);
  const signer = info
    ? accounts.find(({ id }) => id === info.signingAccountId)
    : findKeyHolder({ accounts }, lastKnownSigner(account));
  switch (signer && ownAccount(signer).type) {
    case AccountType.LEDGER:
      return {
        place: 'ledger',
        signer: await SecureKeyManager.getLedgerSigningInfo(signer!.id, { lookupByAddress: false }),
      };
    case AccountType.REMOTE_SIGNER:
      return { place: 'remote' };
    default:
      return { place: 'phone', accountId: signer?.id };
  }
}

const lastKnownSigner = (account: AccountRecord) =>
  account.type === AccountType.REKEYED ? account.authAddress : account.address;
