import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { describeMissingKey, findSigner } from '@/services/secure/signers';

export const NO_OWN_KEY = 'Only standard accounts can use encrypted messaging';

export interface MessagingAbility {
  /** Needs the account's own key on this phone, even if the account is rekeyed. */
  canRead: boolean;
  /** Whether it can send messages and register. Needs the account's own key and its signer on this phone. */
  canWrite: boolean;
  isLedger: boolean;
  /** The reason to show to the user when `canWrite` is false. */
  refusal?: string;
}

/** Never rejects. */
export async function findMessagingAbility(account: AccountRecord): Promise<MessagingAbility> {
  const { keyLocation, cannotSignReason } = await findSigner(account.address, MESSAGING_NETWORK);
  const isLedger = keyLocation === 'ledger';
  const refusal = hasOwnKey(account) ? await describeMissingKey(account) : NO_OWN_KEY;
  if (refusal) return { canRead: false, canWrite: false, isLedger, refusal };
  if (keyLocation === 'phone') return { canRead: true, canWrite: true, isLedger };
  const elsewhere = 'Another device signs for this account, and messages are signed on this phone.';
  return { canRead: !isLedger, canWrite: false, isLedger, refusal: cannotSignReason ?? elsewhere };
}
