import { showDialog } from '@/platform/dialogs/dialogs';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { findOwner, type RecipientField } from './recipient';
import type { Recipient } from './useRecipient';

/**
 * Checks right before a payment whether the name still belongs to the address, as the form may have been open for days.
 * If not, returns false, tells the user, and lets them choose the address in the form.
 */
export async function verifyNameOwner(
  { text, name, address, tryAgain }: Recipient,
  onChange: (field: RecipientField) => void,
): Promise<boolean> {
  if (!name || !address) return true;
  const owner = await findOwner(name, 0);
  if (owner.canRetry || owner.address === address) return true;
  onChange({ text, known: { address, name } });
  tryAgain();
  showDialog(
    'Check the Recipient',
    `${name} no longer belongs to ${formatAddress(address)}. Choose the address that you mean.`,
  );
  return false;
}
