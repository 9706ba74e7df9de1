const FEWEST_WORDS = 12;

/**
 * Whether a text may be a recovery phrase or a private key that was pasted into the wrong field. No server may get to
 * see it.
 */
export const looksLikeSecret = (text: string): boolean =>
  text.trim().split(/\s+/).length >= FEWEST_WORDS || /[0-9a-f]{64}/i.test(text);
