import { alert, clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';

/** Copies the text and, given a message, tells the user so. */
export async function copyToClipboard(text: string, message?: string): Promise<void> {
  try {
    await clipboard.setString(text);
  } catch (error) {
    console.error('Failed to copy to clipboard:', error);
    await alert.show('Error', 'Failed to copy to clipboard');
    return;
  }
  if (message) await alert.show('Copied!', message);
}

export async function copyAddressToClipboard(address: string): Promise<void> {
  try {
    await clipboard.setString(address);
    showDialog('Copied', 'Address copied to clipboard');
  } catch (error) {
    console.error('Failed to copy address:', error);
    showDialog('Error', 'Failed to copy address');
  }
}

/** The clipboard's text; empty when it cannot be read. */
export async function getFromClipboard(): Promise<string> {
  try {
    return await clipboard.getString();
  } catch (error) {
    console.error('Failed to get from clipboard:', error);
    return '';
  }
}
