import { canBeReadAs, mayLookLatin, readLetters } from './lookalikes';

/** Invisible characters, except those that join letters or emoji. */
const INVISIBLE =
  /[\u00AD\u034F\u061C\u115F\u1160\u17B4\u17B5\u180B-\u180E\u200B\u200E\u200F\u202A-\u202E\u2060-\u206F\u3164\uFEFF\uFFA0\uFFF9-\uFFFB]/g;
const CONTROL = /[\u0000-\u001F\u007F-\u009F]/g;
/** Many accents on one letter would cover the lines above and below. */
const EXCESS_ACCENTS = /(\p{M}{4})\p{M}+/gu;

/** Text from outside must not reverse, hide or break apart the app's own text beside it. */
export const stripUnsafeCharacters = (text: string): string =>
  text
    .replace(/[\s\u2800]+/g, ' ')
    .replace(CONTROL, '')
    .replace(INVISIBLE, '')
    .replace(EXCESS_ACCENTS, '$1')
    .replace(/ {2,}/g, ' ');

/** The same for a long text, which keeps its paragraphs. */
export const sanitizeParagraphs = (text: string): string =>
  text
    .split(/\r\n|[\n\r\u2028\u2029]/)
    .map((line) => stripUnsafeCharacters(line).trim())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

const MAX_NAME_LENGTH = 40;
/** The longest name that people can give their own accounts. */
export const MAX_LABEL_LENGTH = 50;

/** Makes a name or label from outside (a link, a dApp, a backup, a service) safe to show: one short, trimmed line. */
export function sanitizeText(text: unknown, maxLength = MAX_NAME_LENGTH): string {
  if (typeof text !== 'string') return '';
  // A fast path for plain ASCII: an account may hold thousands of tokens
  if (text.length <= maxLength && /^[!-~]+( [!-~]+)*$/.test(text)) return text;
  // The text may be extremely long, so only the part that can be shown is processed
  const letters = [...stripUnsafeCharacters(text.slice(0, maxLength * 20)).trim()];
  if (letters.length <= maxLength) return letters.join('');
  return `${letters
    .slice(0, maxLength - 1)
    .join('')
    .trimEnd()}…`;
}

/** Apostrophes and other single marks. Two of them look like a double one. */
const SINGLE_MARKS =
  "'`´‘’‚‛′‵❛❜＇｀\u02B9\u02BB-\u02BF\u02C8\u02CA\u02CB\u02F4\u0374\u0384\u055A\u05F3\u07F4\u07F5\u1FBD\u1FBF\u1FEF\u1FFD\u1FFE\uA78B\uA78C";
/** Without the straight ones, which are in JSON and do not look like those of the wallet. */
const DOUBLE_MARKS = '“”„‟〝〞〟″‴⁗‶‷❝❞\u02BA\u02DD\u02EE\u02F5\u02F6\u05F4\u{1F676}-\u{1F678}';
/** Accents and invisible characters do not keep two marks apart. */
const LIKE_QUOTATION_MARK = new RegExp(
  `[${SINGLE_MARKS}${DOUBLE_MARKS}](?:[\\p{M}\\p{Default_Ignorable_Code_Point}]*[${SINGLE_MARKS}${DOUBLE_MARKS}])+|[${DOUBLE_MARKS}]`,
  'gu',
);
const RIGHT_TO_LEFT = /(?=\p{L})[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/u;

/**
 * The words of somebody else, such as a server or a profile, so that nobody takes them for the wallet's own. Marks like
 * those around them are replaced, as they could end the quotation. Empty if there are no words. A quoted text stays as it
 * is.
 */
export function quoteText(text: unknown, maxLength?: number): string {
  const unquoted = typeof text === 'string' ? text.replace(/^\u200E?“(.+)”\u200E?$/s, '$1') : text;
  const words = sanitizeText(unquoted, maxLength).replace(LIKE_QUOTATION_MARK, '"');
  // Letters that are written from right to left would take the marks to their other side
  const fence = RIGHT_TO_LEFT.test(words) ? '\u200E' : '';
  return words && `${fence}“${words}”${fence}`;
}

/** Begins with a letter (not with an apostrophe that counts as one) and has no blank. */
const PLAIN_SYMBOL = /^(?!\p{Lm})\p{L}\S*$/u;
/** Zeros, and digits that letters written from right to left move to their other side. */
const DIGITS_OF_AMOUNT = new RegExp(`00|${RIGHT_TO_LEFT.source}.*\\p{N}`, 'u');

/** Whether "5 K" would look like 5000. Two Latin letters never do, which spares most symbols the comparison. */
const looksLikeThousands = (symbol: string) =>
  !/^[a-z]{2}/i.test(symbol) &&
  mayLookLatin(symbol) &&
  canBeReadAs(readLetters(symbol), ['k', 'm', 'b']);

/**
 * A token's symbol, made safe to stand beside an amount: 5 of a token named "000 ZUN" would look like 5000 ZUN, so that
 * symbol is quoted. All symbols go through this where they are read, so that screens can't forget it.
 */
export function sanitizeSymbol(text: unknown): string {
  const symbol = sanitizeText(text);
  const isPlain =
    PLAIN_SYMBOL.test(symbol) && !DIGITS_OF_AMOUNT.test(symbol) && !looksLikeThousands(symbol);
  return isPlain ? symbol : quoteText(text);
}

/** Up to four words and a number, without the punctuation of a sentence, and not quoted yet. */
const PLAIN_NAME = /^(?!“|.*([!?…。！？]|[.,:;]( |$)))\S+( \S+){0,3}( #?\d+)?$/;

/**
 * The name that somebody else has given to a token, an NFT or the like. Most stand alone, such as beside a picture, where
 * only a name that could be read as a sentence of the wallet needs quotation marks. In a sentence, use `quoteText`, and
 * also for what has a label: two pieces without marks, such as "Account" and "Blocked", are a sentence together.
 */
export function quoteUnlessName(text: unknown, maxLength?: number): string {
  const words = sanitizeText(text, maxLength);
  return PLAIN_NAME.test(words) ? words : quoteText(text, maxLength);
}

/** A URL from outside. Any other text in its place is quoted. */
export function quoteUnlessUrl(text: unknown, maxLength?: number): string {
  const url = sanitizeText(text, maxLength);
  return /^[a-z][\w+.-]*:\/\/\S+$/i.test(url) ? url : quoteText(text, maxLength);
}

/** Undefined when the name could be mistaken for an address. */
export function sanitizeName(text: unknown, maxLength?: number): string | undefined {
  const name = sanitizeText(text, maxLength);
  return name && !looksLikeAddress(name) ? name : undefined;
}

/** Refuses labels such as "bоb.zun" with a Cyrillic о, which people would take for the registered name. */
export function sanitizeAccountLabel(text: unknown): string | undefined {
  const label = sanitizeName(text, MAX_LABEL_LENGTH);
  return label && /^\S*[a-z]\S*\.\S+$/i.test(label) && /[^\u0000-\u024F]/.test(label)
    ? undefined
    : label;
}

const ELLIPSES = '…⋯‥';
/** The full stop and its look-alikes in other scripts. */
const DOTS =
  '.\u0387\u0660\u06D4\u06F0\u0701\u0702\u00B7\u1427\u16EB\u2022\u2024\u2027\u2219\u22C5\u2E31\u2E33\u3002\u30FB\uA4F8\uA60E\uA78F\uFE52\uFF0E\uFF61\uFF65';
const ADDRESS_PART = `[^${DOTS}${ELLIPSES}]{4,}`;
const SHORTENED_ADDRESS = new RegExp(
  `^${ADDRESS_PART}([${DOTS}]{2,}|[${ELLIPSES}])${ADDRESS_PART}$`,
);

/** Whether a name could be mistaken for an address or its short form, such as "KC7YIE...4M3E", in any alphabet. */
export function looksLikeAddress(name: string): boolean {
  const letters = name.replace(/\s/g, '');
  return SHORTENED_ADDRESS.test(letters) || /^[A-Z2-7]{50,}$/i.test(letters);
}
