import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import type { AccountRecord } from '@/services/model/types';
import type { RekeyInfo } from '@/services/network/types';
import { changeAccount, heldAccount } from '@/stores/wallet/walletState';
import type { GetWallet, SetWallet } from '@/stores/wallet/types';

/** Brings an account's record in step with who signs for it on the chain. */
export async function followRekeying(
  accountId: string,
  info: RekeyInfo,
  set: SetWallet,
  get: GetWallet,
): Promise<void> {
  const { wallet } = get();
  const account = heldAccount({ wallet }, accountId);
  if (!wallet || !account) return;
  const rekeyManager = RekeyManager.getInstance();
  let followed = await rekeyManager.updateAccountWithRekeyInfo(account, info, wallet);
  if (!signsOtherwise(account, followed)) return;
  try {
    followed = await MultiAccountWalletService.updateAccountMetadata(accountId, (current, stored) =>
      rekeyManager.updateAccountWithRekeyInfo(current, info, stored),
    );
  } catch (error) {
    console.error('Failed to persist rekey metadata update:', error);
  }
  set(
    changeAccount(accountId, (held) => ({ ...followed, ...chosenByUser(held) }) as AccountRecord),
  );
}

function signsOtherwise(a: AccountRecord, b: AccountRecord): boolean {
  if (a.type !== b.type) return true;
  if (a.type !== 'rekeyed' || b.type !== 'rekeyed') return false;
  return a.authAddress !== b.authAddress || a.canSign !== b.canSign || a.rekeyedAt !== b.rekeyedAt;
}

/** These may have changed while the rekeying was looked up and stored. */
function chosenByUser({ label, color, isHidden, avatarUrl, avatarUpdatedAt }: AccountRecord) {
  return { label, color, isHidden, avatarUrl, avatarUpdatedAt };
}
