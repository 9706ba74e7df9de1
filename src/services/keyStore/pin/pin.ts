export const PIN_LENGTH = 6;

/** Exactly six digits 0 to 9; digits of other scripts don't count. */
export const isPin = (text: string): boolean => /^[0-9]{6}$/.test(text);
