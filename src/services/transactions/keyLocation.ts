import type { LedgerSigningInfo } from '../accounts/ledgerDetails';
import { MultiAccountWalletService } from '../accounts/MultiAccountWalletService';
import { ownAccount } from '../accounts/ownAccount';
import { AccountType } from '../accounts/types';
import type { NetworkId } from '../network/networks';
import { SecureKeyManager } from '../secure/SecureKeyManager';

export type KeyLocation =
  | { place: 'phone'; accountId?: string }
  | { place: 'ledger'; signer: LedgerSigningInfo }
  | { place: 'remote' };

/** Where the key is that signs for the address on the network. */
export async function locateKey(address: string, networkId?: NetworkId): Promise<KeyLocation> {
  const { signingAccountId } = await SecureKeyManager.getSigningInfo(address, networkId);
  const accounts = await MultiAccountWalletService.getAllAccounts();
  const signer = accounts.find(({ id }) => id === signingAccountId);
  switch (signer && ownAccount(signer).type) {
    case AccountType.LEDGER:
      return {
        place: 'ledger',
        signer: await SecureKeyManager.getLedgerSigningInfo(signer!.id, { lookupByAddress: false }),
      };
    case AccountType.REMOTE_SIGNER:
      return { place: 'remote' };
    default:
      return { place: 'phone', accountId: signingAccountId };
  }
}
