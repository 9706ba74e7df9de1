/** A stranger's words stand beside ours and among others: they must not turn them round or break them apart. */
export const tidyText = (text: string): string =>
  text.replace(/\s+/g, ' ').replace(/[\p{Cc}\u202A-\u202E\u2066-\u2069]/gu, '');
