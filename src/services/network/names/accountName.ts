import type { AccountRecord } from '@/services/model/types';
import { MAX_LABEL_LENGTH, sanitizeName } from '@/utils/sanitizeText';
import { formatAddress } from './addressDisplay';

/** An account's name for dialogs. Sanitized, because the label may come from a scanned code or a backup. */
export function accountName({ label, address }: Pick<AccountRecord, 'label' | 'address'>): string {
  return sanitizeName(label, MAX_LABEL_LENGTH) ?? formatAddress(address);
}

/** The name, and the addition, which a text must not lose when it is cut. */
export function splitLabel({
  label = '',
  address,
}: Pick<AccountRecord, 'label' | 'address'>): [name: string, addition?: string] {
  const [, name, addition, start] = /^(.+) (\((\w+)\))$/s.exec(label) ?? [];
  return name && address.startsWith(start!) ? [name, addition] : [label];
}

/** For questions and warnings about a key: several accounts can have the same label, so the address is added. */
export function nameWithAddress({
  label,
  address,
}: Pick<AccountRecord, 'label' | 'address'>): string {
  const [name] = splitLabel({ label: accountName({ label, address }), address });
  const short = formatAddress(address);
  return name === short ? name : `${name} (${short})`;
}
