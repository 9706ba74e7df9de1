const OTHER_CHARACTERS = /[^\0-\x7F]/g;
const escapeCharacter = (character: string) =>
  `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;

/**
 * The same JSON with escapes in place of all characters but ASCII. A single “ in a long text would double its size in
 * memory and the time to store it. Call it for the parts of such a text, as it is slower than joining them.
 */
export function toAsciiJson(json: string): string {
  const escaped = json.replace(OTHER_CHARACTERS, escapeCharacter);
  // V8 keeps two bytes for each character of the result, unless it is put together from single ones
  return escaped === json ? json : escaped.split('').join('');
}
