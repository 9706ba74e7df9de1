/** Characters that look like one Latin letter and like no other, by this letter. */
const LETTERS = new Map(
  [
    ['a', 'аαɑ4'],
    ['b', 'вβь8'],
    ['c', 'сϲ'],
    ['d', 'ԁđ'],
    ['e', 'еєε3'],
    ['g', 'ɡ6'],
    ['h', 'нһ'],
    ['j', 'јϳ'],
    ['k', 'кκ'],
    ['l', 'iіιı1łӏ'],
    ['m', 'м'],
    ['n', 'пո'],
    ['o', 'оο0øօ'],
    ['p', 'рρ'],
    ['q', 'ԛ'],
    ['s', 'ѕ5'],
    ['t', 'тτ'],
    ['u', 'սц'],
    ['w', 'ԝш'],
    ['x', 'хχ'],
    ['y', 'уү'],
    ['z', 'ζ2'],
  ].flatMap(([letter, others]) => [...others!].map((other) => [other, letter!] as const)),
);

/**
 * Blanks, invisible characters, ASCII punctuation and the quotation marks that the wallet adds. Four signs are missing, as
 * they can stand for letters: "A!GO", "@LGO", "U$DC", "A|GO".
 */
const IGNORED = /[\s\p{Default_Ignorable_Code_Point}"#%-/:-?[-`{}~“”]/gu;
const CASED_OR_DIGIT = /[\p{Lu}\p{Ll}\p{Nd}]/u;

/** The accents of a letter are left out. Signs such as "™" don't become letters, as nobody may read them as such. */
function toLatin(char: string): string {
  if (!CASED_OR_DIGIT.test(char)) return char;
  const letters = char.normalize('NFKD').toLowerCase().replace(/\p{M}/gu, '');
  return Array.from(letters, (letter) => LETTERS.get(letter) ?? letter).join('');
}

/** Reads a text like a person who sees only its shapes: "Ｕ.S.D.С" is "usdc". Unknown characters stay as they are. */
export const readLetters = (text: string): string =>
  text
    .toLowerCase()
    .normalize('NFC')
    .replace(IGNORED, '')
    .replace(/[^a-hj-z]/gu, toLatin);

/** Hebrew to Burmese, and the scripts of East Asia. */
const OTHER_SCRIPTS =
  '\\u0590-\\u109F\\u3000-\\u9FFF\\uAC00-\\uD7AF\\uFF66-\\uFF9F\\u{20000}-\\u{3FFFF}';
const LETTER = new RegExp(`(?![${OTHER_SCRIPTS}])[\\p{Alphabetic}\\p{Regional_Indicator}]`, 'u');

/** Whether any letter of the text is from a script with letters that can be taken for Latin ones. */
export const mayLookLatin = (text: string): boolean => LETTER.test(text);

const isKnown = (char: string) => (char >= 'a' && char <= 'z') || char === '7' || char === '9';

/**
 * Whether letters from `readLetters` can be taken for one of these names, which went through it as well. An unknown
 * character may be any letter, or none. The work is limited by the product of both lengths, whatever strangers write.
 */
export function canBeReadAs(letters: string, names: readonly string[]): boolean {
  if (names.includes(letters)) return true;
  const chars = [...letters];
  const known = chars.filter(isKnown);
  if (known.length === chars.length) return false;
  return names.some(
    (name) => name && name.length <= letters.length && hasInOrder(name, known) && fits(chars, name),
  );
}

/** Excludes most names much faster than the full comparison. */
function hasInOrder(name: string, letters: string[]): boolean {
  let next = 0;
  return letters.every((letter) => (next = name.indexOf(letter, next) + 1) > 0);
}

function fits(chars: string[], name: string): boolean {
  const expected = [...name];
  /** Whether the characters so far can be the first 0, 1, 2, … letters of the name. */
  const reached = [true, ...expected.map(() => false)];
  for (const char of chars) {
    const isUnknown = !isKnown(char);
    for (let i = expected.length; i > 0; i--) {
      const next = expected[i - 1]!;
      const isSame = char === next || (isUnknown && isKnown(next));
      reached[i] = (isSame && reached[i - 1]!) || (isUnknown && reached[i]!);
    }
    reached[0] &&= isUnknown;
    if (!reached.includes(true)) return false;
  }
  return reached.at(-1)!;
}
