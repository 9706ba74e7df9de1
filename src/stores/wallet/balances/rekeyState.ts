import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { RekeyInfo } from '@/services/network/types';
import { findSigner } from '@/services/secure/signers';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { changeAccount, findAccount } from '@/stores/wallet/walletState';
import type { GetWallet, SetWallet } from '@/stores/wallet/types';

/** Updates an account's record if the chain reports another signer for it. */
export async function syncRekeyState(
  accountId: string,
  info: RekeyInfo,
  set: SetWallet,
  get: GetWallet,
): Promise<void> {
  const { wallet } = get();
  const account = findAccount({ wallet }, accountId);
  if (!wallet || !account) return;
  const rekeyManager = RekeyManager.getInstance();
  let updated = await rekeyManager.updateAccountWithRekeyInfo(account, info, wallet);
  if (!hasSignerChanged(account, updated)) return;
  try {
    updated = await MultiAccountWalletService.updateAccountMetadata(accountId, (current, stored) =>
      rekeyManager.updateAccountWithRekeyInfo(current, info, stored),
    );
  } catch (error) {
    console.error('Failed to persist rekey metadata update:', error);
  }
  set(changeAccount(accountId, (held) => ({ ...updated, ...userFields(held) }) as AccountRecord));
}

/** Looks up the signers on all networks: a stranger's key may control the account on the other one. Never rejects. */
export async function updateLostNetworks(
  accountId: string,
  set: SetWallet,
  get: GetWallet,
): Promise<void> {
  const account = findAccount(get(), accountId);
  if (!account || account.type === AccountType.WATCH) return;
  const signers = await Promise.all(
    AVAILABLE_NETWORKS.map((id) => findSigner(account.address, id)),
  );
  const known = accountStateOf(get(), accountId).lostNetworks;
  const lostNetworks = AVAILABLE_NETWORKS.filter((id, i) =>
    signers[i]!.failure ? known.includes(id) : signers[i]!.keyLocation === 'none',
  );
  // The account may have been deleted since
  if (findAccount(get(), accountId) && String(lostNetworks) !== String(known))
    set(changeAccountState(accountId, { lostNetworks }));
}

function hasSignerChanged(a: AccountRecord, b: AccountRecord): boolean {
  if (a.type !== b.type) return true;
  if (a.type !== 'rekeyed' || b.type !== 'rekeyed') return false;
  return a.authAddress !== b.authAddress || a.canSign !== b.canSign || a.rekeyedAt !== b.rekeyedAt;
}

/** These may have changed while the rekeying was looked up and stored. */
function userFields({ label, color, isHidden, avatarUrl, avatarUpdatedAt }: AccountRecord) {
  return { label, color, isHidden, avatarUrl, avatarUpdatedAt };
}
