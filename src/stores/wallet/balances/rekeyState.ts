import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import type { AccountRecord } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { RekeyInfo } from '@/services/network/types';
import { findControl } from '@/services/secure/signers';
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

/** Looks up who signs for the account on all networks, as its record only describes the current one. Never rejects. */
export async function updateControl(
  accountId: string,
  set: SetWallet,
  get: GetWallet,
): Promise<void> {
  const account = findAccount(get(), accountId);
  if (!account) return;
  const found = await findControl(account);
  const known = accountStateOf(get(), accountId).control;
  const isChanged = AVAILABLE_NETWORKS.some((id) => found[id] && found[id] !== known[id]);
  // The account may have been deleted since
  if (isChanged && findAccount(get(), accountId))
    set(changeAccountState(accountId, { control: { ...known, ...found } }));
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
