export const clipboard = {
  setString: (text: string): Promise<void> => navigator.clipboard.writeText(text),
  getString: (): Promise<string> => navigator.clipboard.readText(),
};
