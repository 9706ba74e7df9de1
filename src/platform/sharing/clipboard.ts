import * as Clipboard from 'expo-clipboard';

export const clipboard = {
  async setString(text: string): Promise<void> {
    await Clipboard.setStringAsync(text);
  },
  /** The system shows it in no preview, and hands it to no other device of its user. */
  async setSecret(text: string): Promise<void> {
    const options = { android: { isSensitive: true }, ios: { localOnly: true } };
    await Clipboard.setStringAsync(text, options);
  },
  getString: (): Promise<string> => Clipboard.getStringAsync(),
};
