import { BIP39Utils } from '@/utils/codecs/BIP39Utils';

/** The 25 words as typed, one in each slot. */
export type PhraseSlots = readonly string[];

export const emptySlots: PhraseSlots = Array<string>(25).fill('');
export const lastSlot = emptySlots.length - 1;

/** The time in which a finger on its way to the next letter still finds the word it was typing. */
const PAUSE = 100;

export interface Entered {
  slots: PhraseSlots;
  /** Where typing goes on, after so many milliseconds; absent when it stays. */
  next?: { slot: number; delay: number };
  /** Several words came at once and went into a slot each. */
  isSpread?: boolean;
}

/** What becomes of the phrase when the text of one slot changes. */
export function enterText(slots: PhraseSlots, slot: number, text: string): Entered {
  const before = slots[slot] ?? '';
  // The space after a word can arrive in the next slot
  const entered = text.toLowerCase().trimStart();
  const words = entered.split(/\s+/).filter(Boolean);

  if (words.length >= 2) {
    // The first letter after a space can come before the focus has moved on
    const isTypedOn = /\s$/.test(before) && entered.slice(0, -1) === before && slot < lastSlot;
    return isTypedOn
      ? {
          slots: withText(slots, slot + 1, slots[slot + 1] + entered.slice(-1)),
          next: { slot: slot + 1, delay: 0 },
        }
      : spread(slots, slot, words.map(withoutNumber).filter(Boolean));
  }

  const isEnded = /\S\s$/.test(entered) && !/\s$/.test(before);
  const goesOn = slot < lastSlot && (isEnded || isOnlyCompletion(words[0]));
  return {
    slots: withText(slots, slot, entered),
    next: goesOn ? { slot: slot + 1, delay: isEnded ? 0 : PAUSE } : undefined,
  };
}

export const withText = (slots: PhraseSlots, slot: number, text: string): PhraseSlots =>
  slots.map((old, i) => (i === slot ? text : old));

/** Of "1." nothing stays, of "1.bicycle," the word: people number their phrases. */
const withoutNumber = (word: string) => word.replace(/^[^\p{L}]+|[^\p{L}\d]+$/gu, '');

function spread(slots: PhraseSlots, first: number, words: string[]): Entered {
  const filled = slots.map((old, i) => words[i - first] ?? old);
  const after = Math.min(first + words.length, lastSlot);
  const empty = filled.findIndex((text, i) => i >= after && text.trim() === '');
  return {
    slots: filled,
    next: { slot: empty === -1 ? after : empty, delay: PAUSE },
    isSpread: true,
  };
}

/** A list word that no longer one begins with: nothing can follow but the next word. */
function isOnlyCompletion(word = ''): boolean {
  const [first, other] = BIP39Utils.getWordSuggestions(word, 2);
  return first?.word === word && !other;
}
