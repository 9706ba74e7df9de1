import { BIP39Utils } from '@/utils/codecs/BIP39Utils';

/** The texts of the 25 word fields. */
export type PhraseSlots = readonly string[];

export const emptySlots: PhraseSlots = Array<string>(25).fill('');
export const lastSlot = emptySlots.length - 1;

/** The focus moves on with a delay, so that a letter that is just being typed still reaches the current slot. */
const FOCUS_DELAY_MS = 100;

export interface EnteredText {
  slots: PhraseSlots;
  /** The slot that gets the focus after `delay` milliseconds. Absent if the focus doesn't move. */
  next?: { slot: number; delay: number };
  /** The text had several words, each of which was put into its own slot. */
  hasManyWords?: boolean;
}

/** Applies a change of one slot's text to the phrase. */
export function enterText(slots: PhraseSlots, slot: number, text: string): EnteredText {
  const before = slots[slot] ?? '';
  // When the focus moves first, the space after a word is typed into the next slot
  const entered = text.toLowerCase().trimStart();
  const words = entered.split(/\s+/).filter(Boolean);

  if (words.length >= 2) {
    // The first letter of the next word may be typed before the focus has moved
    const isNextWord = /\s$/.test(before) && entered.slice(0, -1) === before && slot < lastSlot;
    return isNextWord
      ? {
          slots: withText(slots, slot + 1, slots[slot + 1] + entered.slice(-1)),
          next: { slot: slot + 1, delay: 0 },
        }
      : fillSlots(slots, slot, words.map(withoutNumber).filter(Boolean));
  }

  const endsWithNewSpace = /\S\s$/.test(entered) && !/\s$/.test(before);
  const movesOn = slot < lastSlot && (endsWithNewSpace || isCompleteWord(words[0]));
  return {
    slots: withText(slots, slot, entered),
    next: movesOn ? { slot: slot + 1, delay: endsWithNewSpace ? 0 : FOCUS_DELAY_MS } : undefined,
  };
}

export const withText = (slots: PhraseSlots, slot: number, text: string): PhraseSlots =>
  slots.map((old, i) => (i === slot ? text : old));

/** The number of words, if these are a whole phrase of a Ledger or of most other wallets. */
export function foreignLength(slots: PhraseSlots): number | undefined {
  const count = slots.findIndex((text) => text.trim() === '');
  const isWhole = slots.slice(count).every((text) => text.trim() === '');
  return isWhole && (count === 12 || count === 24) ? count : undefined;
}

/** Removes numbers and punctuation, as in "1." or "1.bicycle,": some people number the words of their phrases. */
const withoutNumber = (word: string) => word.replace(/^[^\p{L}]+|[^\p{L}\d]+$/gu, '');

function fillSlots(slots: PhraseSlots, first: number, words: string[]): EnteredText {
  const filled = slots.map((old, i) => words[i - first] ?? old);
  const after = Math.min(first + words.length, lastSlot);
  const empty = filled.findIndex((text, i) => i >= after && text.trim() === '');
  return {
    slots: filled,
    next: { slot: empty === -1 ? after : empty, delay: FOCUS_DELAY_MS },
    hasManyWords: true,
  };
}

/** Whether this is a word of the word list that no longer word begins with. */
function isCompleteWord(word = ''): boolean {
  const [first, other] = BIP39Utils.getWordSuggestions(word, 2);
  return first?.word === BIP39Utils.normalizeWord(word) && !other;
}
