/** Characters that take no room or blank room of their own, but for those that join letters and emoji. */
const UNSEEN =
  /[\u00AD\u034F\u061C\u115F\u1160\u17B4\u17B5\u180B-\u180E\u200B\u200E\u200F\u202A-\u202E\u2060-\u206F\u3164\uFEFF\uFFA0\uFFF9-\uFFFB]/g;
const CONTROL = /[\u0000-\u001F\u007F-\u009F]/g;
/** More accents on one letter than any language has run over the lines beside it. */
const PILED_MARKS = /(\p{M}{4})\p{M}+/gu;

/** A stranger's words stand beside ours and among others: they must not turn them round or break them apart. */
export const tidyText = (text: string): string =>
  text
    .replace(/[\s\u2800]+/g, ' ')
    .replace(CONTROL, '')
    .replace(UNSEEN, '')
    .replace(PILED_MARKS, '$1')
    .replace(/ {2,}/g, ' ');

const LONGEST_NAME = 40;
/** As long as people can make the name of an account of their own. */
const LONGEST_LABEL = 50;

/**
 * A name or label from outside (a link, a code, a dApp, a backup, a service), in one line, without blanks around it and
 * never longer than what a person reads at a glance.
 */
export function outsideText(text: unknown, longest = LONGEST_NAME): string {
  if (typeof text !== 'string') return '';
  // Nearly all are: an account may hold thousands of tokens
  if (text.length <= longest && /^[!-~]+( [!-~]+)*$/.test(text)) return text;
  // No more is tidied than can be shown: the text may be as long as its sender liked
  const letters = [...tidyText(text.slice(0, longest * 20)).trim()];
  if (letters.length <= longest) return letters.join('');
  return `${letters
    .slice(0, longest - 1)
    .join('')
    .trimEnd()}…`;
}

/** A name from outside that is to stand for somebody or something; none when it could pass for an address. */
export function outsideName(text: unknown, longest?: number): string | undefined {
  const name = outsideText(text, longest);
  return name && !looksLikeAddress(name) ? name : undefined;
}

/** For an account. "bоb.zun" with a Cyrillic о is no label: people would take it for the registered name. */
export function outsideLabel(text: unknown): string | undefined {
  const label = outsideName(text, LONGEST_LABEL);
  return label && /^\S*[a-z]\S*\.\S+$/i.test(label) && /[^\u0000-\u024F]/.test(label)
    ? undefined
    : label;
}

const ELLIPSES = '…⋯‥';
/** The full stop, and what stands or hangs like one in other scripts. */
const DOTS =
  '.\u0387\u0660\u06D4\u06F0\u0701\u0702\u00B7\u1427\u16EB\u2022\u2024\u2027\u2219\u22C5\u2E31\u2E33\u3002\u30FB\uA4F8\uA60E\uA78F\uFE52\uFF0E\uFF61\uFF65';
const HALF = `[^${DOTS}${ELLIPSES}]{4,}`;
const SHORT_FORM = new RegExp(`^${HALF}([${DOTS}]{2,}|[${ELLIPSES}])${HALF}$`);

/** Whether a name could be taken for an address or the short form of one, such as "KC7YIE...4M3E", in any alphabet. */
export function looksLikeAddress(name: string): boolean {
  const letters = name.replace(/\s/g, '');
  return SHORT_FORM.test(letters) || /^[A-Z2-7]{50,}$/i.test(letters);
}
