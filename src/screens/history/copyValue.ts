import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';

/** Puts an address or id, of which the screen shows only a part, on the clipboard as a whole. */
export async function copyValue(name: string, value: string): Promise<void> {
  try {
    await clipboard.setString(value);
  } catch (error) {
    console.error('Failed to copy to clipboard:', error);
    showDialog('Error', 'Failed to copy to clipboard');
    return;
  }
  showDialog(`${name} Copied`, `${name} has been copied to clipboard`);
}

export const shorten = (text: string): string =>
  text.length > 15 ? `${text.slice(0, 6)}...${text.slice(-6)}` : text;
