import type { AccountRecord } from '@/services/model/types';
import { MAX_LABEL_LENGTH, sanitizeName } from '@/utils/sanitizeText';
import { formatAddress } from './addressDisplay';

/** An account's name for dialogs. Sanitized, because the label may come from a scanned code or a backup. */
export function accountName({ label, address }: Pick<AccountRecord, 'label' | 'address'>): string {
  return sanitizeName(label, MAX_LABEL_LENGTH) ?? formatAddress(address);
}

/** For questions and warnings about a key: several accounts can have the same label, so the address is added. */
export function nameWithAddress(account: Pick<AccountRecord, 'label' | 'address'>): string {
  const [name, address] = [accountName(account), formatAddress(account.address)];
  return name === address ? name : `${name} (${address})`;
}
