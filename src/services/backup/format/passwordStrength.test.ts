import { validatePasswordStrength } from './passwordStrength';

test.each([
  ['aA1!aA1', false, 2, ['Password must be at least 8 characters']],
  ['abcdefghijkl', true, 2, ['Add uppercase letters', 'Add numbers', 'Add special characters']],
  ['abcDEF12 ~é', true, 2, ['Add special characters']],
  ['abcDEF12\\', true, 3, []],
  ['abcDEF123456]', true, 4, []],
])('the password "%s"', (password, isValid, score, feedback) => {
  expect(validatePasswordStrength(password)).toEqual({ isValid, score, feedback });
});
