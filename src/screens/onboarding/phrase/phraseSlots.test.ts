import { emptySlots, enterText } from './phraseSlots';

/** The filled slots as a text, numbered from 1 as on the screen. */
const toText = (slots: readonly string[]) =>
  slots.flatMap((text, i) => (text === '' ? [] : `${i + 1} ${text}`)).join(', ');
const slotsWith = (texts: Record<number, string>) =>
  emptySlots.map((text, i) => texts[i + 1] ?? text);
const words = (count: number) => Array.from({ length: count }, (_, i) => `w${i + 1}`);

test.each([
  // name, slot, entered text, slots before, slots after, slot that gets the focus
  ['the beginning of a word', 1, 'aba', {}, '1 aba', undefined],
  ['a word that no longer word begins with', 1, 'abandon', { 1: 'abando' }, '1 abandon', 2],
  ['such a word from a Turkish keyboard', 1, 'İnform', {}, '1 i\u0307nform', 2],
  ['a word that longer words begin with', 1, 'art', { 1: 'ar' }, '1 art', undefined],
  ['the space after it', 1, 'art ', { 1: 'art' }, '1 art ', 2],
  ['a change in a word with a space', 1, 'ar ', { 1: 'art ' }, '1 ar ', undefined],
  ['a letter typed before the focus has moved', 1, 'art a', { 1: 'art ' }, '1 art , 2 a', 2],
  ['a space before a word', 2, ' A', { 1: 'art' }, '1 art, 2 a', undefined],
  ['the last word', 25, 'abandon', {}, '25 abandon', undefined],
  ['three words', 5, 'ONE\ttwo\u00a0 three\n', {}, '5 one, 6 two, 7 three', 8],
  ['a numbered phrase', 1, '1. one 2.two, (3) three', {}, '1 one, 2 two, 3 three', 4],
  ['words before full slots', 5, 'a b', { 7: 'x', 8: 'y' }, '5 a, 6 b, 7 x, 8 y', 9],
  ['words before full slots up to the last', 23, 'a b', { 25: 'x' }, '23 a, 24 b, 25 x', 25],
  ['more words than slots', 24, 'a b c', { 1: 'x' }, '1 x, 24 a, 25 b', 25],
])('%s', (_, slot, text, before, after, next) => {
  const entered = enterText(slotsWith(before), slot - 1, text);
  expect(toText(entered.slots)).toBe(after);
  expect(entered.next && entered.next.slot + 1).toBe(next);
});

test('a pasted phrase fills all slots, and further words are dropped', () => {
  expect(enterText(emptySlots, 0, words(26).join(' ')).slots).toEqual(words(25));
});
