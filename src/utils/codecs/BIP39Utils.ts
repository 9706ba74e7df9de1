import { wordlist } from '@scure/bip39/wordlists/english';

export interface WordSuggestion {
  word: string;
  /** In the word list, from 0. */
  index: number;
}

const PHRASE_LENGTH = 25;
const knownWords = new Set(wordlist);

/** The same letters can be written with other characters: "İnform" on a Turkish keyboard, "naïve" after a correction. */
const normalizeWord = (word: string): string =>
  word.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().replaceAll('ı', 'i').trim();
const isValidWord = (word: string): boolean => knownWords.has(normalizeWord(word));

export const BIP39Utils = {
  normalizeWord,
  isValidWord,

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

  /** Checks the number of words and each word, but not the checksum: that is checked by the import. */
  validateMnemonicWords: (words: readonly string[]): boolean =>
    words.length === PHRASE_LENGTH && words.every(isValidWord),

  getMnemonicFromWords: (words: readonly string[]): string =>
    words.map(normalizeWord).filter(Boolean).join(' '),
};
