export const PIN_LENGTH = 6;

/** Exactly six ASCII digits. */
export const isPin = (text: string): boolean => /^[0-9]{6}$/.test(text);
