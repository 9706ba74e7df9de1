import * as Clipboard from 'expo-clipboard';

export const clipboard = {
  async setString(text: string): Promise<void> {
    await Clipboard.setStringAsync(text);
  },
  getString: (): Promise<string> => Clipboard.getStringAsync(),
};
