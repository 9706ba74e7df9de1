import { alert, clipboard } from '@/platform/adapters';

/** Copies the text and then shows the message, if there is one. Returns whether the text was copied. */
export async function copyToClipboard(
  text: string,
  message?: string,
  title = 'Copied!',
  failure = 'Failed to copy to clipboard',
  write = clipboard.setString,
): Promise<boolean> {
  try {
    await write(text);
  } catch (error) {
    console.error(`${failure}:`, error);
    await alert.show('Error', failure);
    return false;
  }
  if (message) await alert.show(title, message);
  return true;
}

export const copyPhraseToClipboard = (phrase: string) =>
  copyToClipboard(
    phrase,
    'Recovery phrase copied to clipboard',
    undefined,
    undefined,
    clipboard.setSecret,
  );

export const copyAddressToClipboard = (address: string, title = 'Copied') =>
  copyToClipboard(address, 'Address copied to clipboard', title, 'Failed to copy address');

/** Returns an empty text when the clipboard can't be read. */
export async function getFromClipboard(): Promise<string> {
  try {
    return await clipboard.getString();
  } catch (error) {
    console.error('Failed to get from clipboard:', error);
    return '';
  }
}
