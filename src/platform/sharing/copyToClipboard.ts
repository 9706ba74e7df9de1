import { alert, clipboard } from '@/platform/adapters';

/** Copies the text and, given a message, tells the user so. True when it is on the clipboard. */
export async function copyToClipboard(
  text: string,
  message?: string,
  title = 'Copied!',
  failure = 'Failed to copy to clipboard',
): Promise<boolean> {
  try {
    await clipboard.setString(text);
  } catch (error) {
    console.error(`${failure}:`, error);
    await alert.show('Error', failure);
    return false;
  }
  if (message) await alert.show(title, message);
  return true;
}

export const copyAddressToClipboard = (address: string, title = 'Copied') =>
  copyToClipboard(address, 'Address copied to clipboard', title, 'Failed to copy address');

/** The clipboard's text; empty when it cannot be read. */
export async function getFromClipboard(): Promise<string> {
  try {
    return await clipboard.getString();
  } catch (error) {
    console.error('Failed to get from clipboard:', error);
    return '';
  }
}
