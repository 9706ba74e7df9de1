import { wordlist } from '@scure/bip39/wordlists/english';

export interface WordSuggestion {
  word: string;
  /** Its place in the word list, from 0. */
  index: number;
}

const PHRASE_LENGTH = 25;
const known = new Set(wordlist);

const normalizeWord = (word: string): string => word.trim().toLowerCase();
const isValidWord = (word: string): boolean => known.has(normalizeWord(word));

/** The words that recovery phrases are made of. */
export const BIP39Utils = {
  normalizeWord,
  isValidWord,

  /** The first words, in the list's order, that begin like this. */
  getWordSuggestions(prefix: string, max = 5): WordSuggestion[] {
    const beginning = normalizeWord(prefix);
    const suggestions: WordSuggestion[] = [];
    if (beginning === '') return suggestions;
    for (const [index, word] of wordlist.entries()) {
      if (suggestions.length === max) break;
      if (word.startsWith(beginning)) suggestions.push({ word, index });
    }
    return suggestions;
  },

  /** Whether these are 25 words of the list. Whether they belong together, only an import tells. */
  validateMnemonicWords: (words: readonly string[]): boolean =>
    words.length === PHRASE_LENGTH && words.every(isValidWord),

  getMnemonicFromWords: (words: readonly string[]): string =>
    words.map(normalizeWord).filter(Boolean).join(' '),
};
