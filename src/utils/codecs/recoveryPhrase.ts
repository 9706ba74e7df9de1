import { sha512_256 } from '@noble/hashes/sha2.js';
import { wordlist } from '@scure/bip39/wordlists/english';

const SEED_BYTES = 32;
const SEED_WORDS = 24;
const BITS_PER_WORD = 11;

/** The 25 words of a seed: 24 words hold its bits, 11 each and the lowest first, and the last word is a checksum. */
export function seedToPhrase(seed: Uint8Array): string {
  if (seed.length !== SEED_BYTES) throw new Error('A seed has 32 bytes');
  return [...convertBits(seed, 8, BITS_PER_WORD), checksum(seed)].map((i) => wordlist[i]).join(' ');
}

/** Expects lower-case words with single spaces. No error message repeats a word of the phrase. */
export function phraseToSeed(phrase: string): Uint8Array {
  const indexes = phrase.split(' ').map((word) => wordlist.indexOf(word));
  if (indexes.length !== SEED_WORDS + 1) throw new Error('a phrase has exactly 25 words');
  if (indexes.includes(-1)) throw new Error('a word is not in the word list');

  // 24 words hold 8 bits more than the seed, which must be 0
  const bytes = convertBits(indexes.slice(0, SEED_WORDS), BITS_PER_WORD, 8);
  const seed = Uint8Array.from(bytes.slice(0, SEED_BYTES));
  if (bytes[SEED_BYTES] !== 0 || indexes[SEED_WORDS] !== checksum(seed)) {
    throw new Error('the words do not belong together');
  }
  return seed;
}

function checksum(seed: Uint8Array): number {
  const [low = 0, high = 0] = sha512_256(seed);
  return low | ((high & 0b111) << 8);
}

/** Regroups the bits of the numbers, for example from 8 to 11 bits each. The last one is padded with zeros. */
function convertBits(numbers: Iterable<number>, from: number, to: number): number[] {
  const result: number[] = [];
  let value = 0;
  let bits = 0;
  for (const number of numbers) {
    value |= number << bits;
    for (bits += from; bits >= to; bits -= to) {
      result.push(value & ((1 << to) - 1));
      value >>>= to;
    }
  }
  if (bits > 0) result.push(value);
  return result;
}
