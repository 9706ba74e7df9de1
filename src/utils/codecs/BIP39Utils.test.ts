import { BIP39Utils } from './BIP39Utils';

const suggested = (prefix: string, max?: number) =>
  BIP39Utils.getWordSuggestions(prefix, max).map(({ word, index }) => `${index} ${word}`);

test('suggestions come in the order of the word list', () => {
  expect(suggested(' Ab')).toEqual(['0 abandon', '1 ability', '2 able', '3 about', '4 above']);
  expect(suggested('zo', 2)).toEqual(['2046 zone', '2047 zoo']);
  expect([suggested(''), suggested('  '), suggested('xyz')]).toEqual([[], [], []]);
});

test('a phrase has 25 known words, whatever their case and spaces', () => {
  const words = Array<string>(24).fill('abandon').concat(' ZOO ');
  expect(BIP39Utils.validateMnemonicWords(words)).toBe(true);
  expect(BIP39Utils.getMnemonicFromWords([...words, ' '])).toMatch(/^(abandon ){24}zoo$/);
  for (const wrong of [words.slice(1), [...words, 'zoo'], words.with(3, ''), words.with(3, 'zo')]) {
    expect(BIP39Utils.validateMnemonicWords(wrong)).toBe(false);
  }
});

test.each([
  ['İnform', 'inform'], // Turkish keyboards, at the start of a line
  ['ınform', 'inform'], // capital letters that a Turkish phone has changed to small ones
  ['naïve', 'naive'], // automatic correction
  ['Ｚｏｏ', 'zoo'], // Japanese keyboards
  ['ﬁnger', 'finger'], // text copied from a PDF file
])('%s is the word %s', (written, word) => {
  expect(BIP39Utils.isValidWord(written)).toBe(true);
  expect(BIP39Utils.getMnemonicFromWords([written])).toBe(word);
  expect(BIP39Utils.getWordSuggestions(written)).toContainEqual(expect.objectContaining({ word }));
});
