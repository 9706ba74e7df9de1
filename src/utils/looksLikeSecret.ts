const MIN_PHRASE_WORDS = 12;

/**
 * Whether a text may be a recovery phrase or a private key that was pasted into the wrong field. Such a text must not
 * be sent to any server.
 */
export const looksLikeSecret = (text: string): boolean =>
  text.trim().split(/\s+/).length >= MIN_PHRASE_WORDS || /[0-9a-f]{64}/i.test(text);
