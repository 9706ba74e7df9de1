import type { AccountRecord } from '@/services/model/types';
import { outsideName } from '@/utils/tidyText';
import { formatAddress } from './addressDisplay';

/** An account as a question or a warning names it. Its label may have come with a code or a backup. */
export function accountName({ label, address }: Pick<AccountRecord, 'label' | 'address'>): string {
  return outsideName(label) ?? formatAddress(address);
}
