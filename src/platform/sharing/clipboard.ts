import * as Clipboard from 'expo-clipboard';

export const clipboard = {
  async setString(text: string): Promise<void> {
    await Clipboard.setStringAsync(text);
  },
  /**
   * Like `setString`, but Android hides the text in its preview, and iOS doesn't share it with the user's other
   * devices.
   */
  async setSecret(text: string): Promise<void> {
    const options = { android: { isSensitive: true }, ios: { localOnly: true } };
    await Clipboard.setStringAsync(text, options);
  },
  getString: (): Promise<string> => Clipboard.getStringAsync(),
};
