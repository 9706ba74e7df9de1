/*
 * Checks that many unknown characters between known ones neither slow the comparison nor hide a
 * wrong ending.
 */
import { canBeReadAs, readLetters } from './lookalikes';

test('a name of many unknown characters is compared in a moment', () => {
  const letters = readLetters('Ꭺa'.repeat(24) + 'b');
  const name = 'a'.repeat(30);
  expect(canBeReadAs(letters, [`${name}ba`])).toBe(false);
  expect(canBeReadAs(letters, [`${name}b`])).toBe(true);
});
