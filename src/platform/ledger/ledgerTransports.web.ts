import { devnetLink } from './devnetLink';
import type { LedgerLinks } from './link';

/** A browser can only use the devnet's device. */
export const ledgerLinks: LedgerLinks = { usb: devnetLink };
