import type { AccountRecord } from '@/services/model/types';
import { sanitizeName } from '@/utils/sanitizeText';
import { formatAddress } from './addressDisplay';

/** An account as a question or a warning names it. Its label may have come with a code or a backup. */
export function accountName({ label, address }: Pick<AccountRecord, 'label' | 'address'>): string {
  return sanitizeName(label) ?? formatAddress(address);
}
