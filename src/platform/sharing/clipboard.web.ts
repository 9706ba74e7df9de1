const setString = (text: string): Promise<void> => navigator.clipboard.writeText(text);

export const clipboard = {
  setString,
  setSecret: setString,
  getString: (): Promise<string> => navigator.clipboard.readText(),
};
