import { devnetLink } from './devnetLink';
import type { LedgerLinks } from './link';

/** A browser reaches the devnet's device alone. */
export const ledgerLinks: LedgerLinks = { usb: devnetLink };
