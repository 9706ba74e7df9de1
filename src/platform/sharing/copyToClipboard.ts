import { alert, clipboard } from '@/platform/adapters';

interface CopyOptions {
  title?: string;
  failure?: string;
  /** Keeps the text out of clipboard previews and off the user's other devices. */
  isSecret?: boolean;
}

/** Copies the text and then shows the message. Returns whether the text was copied. */
export async function copyToClipboard(
  text: string,
  message: string,
  {
    title = 'Copied!',
    failure = 'Failed to copy to clipboard',
    isSecret = false,
  }: CopyOptions = {},
): Promise<boolean> {
  try {
    await (isSecret ? clipboard.setSecret(text) : clipboard.setString(text));
  } catch (error) {
    console.error(`${failure}:`, error);
    await alert.show('Error', failure);
    return false;
  }
  await alert.show(title, message);
  return true;
}

export const copyAddressToClipboard = (address: string, title = 'Copied') =>
  copyToClipboard(address, 'Address copied to clipboard', {
    title,
    failure: 'Failed to copy address',
  });

/** Returns an empty text when the clipboard can't be read. */
export async function getFromClipboard(): Promise<string> {
  try {
    return await clipboard.getString();
  } catch (error) {
    console.error('Failed to get from clipboard:', error);
    return '';
  }
}
