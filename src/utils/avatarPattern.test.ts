/*
 * Pins down the exact colours and shapes of an avatar, so that a text keeps its picture when the
 * code changes.
 */
import { generateColors, generatePattern, getReadableTextColor } from './avatarPattern';

test('the colours depend on the hexadecimal digits of the text', () => {
  expect(generateColors('default')).toEqual([
    'hsl(352, 67%, 57%)',
    'hsl(0, 65%, 45%)',
    'hsl(0, 65%, 45%)',
  ]);
  expect(generateColors()).toEqual(generateColors('default'));
  // None of these letters is a hexadecimal digit, so all the colours are the same.
  expect(new Set(generateColors('XYZ'))).toEqual(new Set(['hsl(0, 65%, 45%)']));
});

test('the first six digits decide the shapes and their positions', () => {
  // The third colour equals the second here, so `plain` stands for either.
  const [red, plain] = generateColors('default');
  expect(generatePattern('default', 40)).toEqual([
    { kind: 'square', color: plain, x: 10, y: 30, side: 5 },
    { kind: 'triangle', color: plain, points: '20,35 22.5,30 25,35' },
    { kind: 'circle', color: red, x: 35, y: 35, radius: 2.5 },
    { kind: 'square', color: plain, x: 20, y: 20, side: 5 },
    { kind: 'circle', color: red, x: 5, y: 5, radius: 2.5 },
    { kind: 'circle', color: red, x: 5, y: 5, radius: 2.5 },
  ]);
});

// The limit lies between a lightness of 57% and 58%. Capitals, spaces, negative hues and decimals
// are accepted too.
test.each([
  ['hsl(352, 67%, 57%)', '#FFFFFF'],
  ['hsl(352, 67%, 58%)', '#111827'],
  ['HSL( -1.5,67%,  58.5% )', '#111827'],
  ['#ffffff', '#FFFFFF'],
])('initials on %s are %s', (color, expected) => {
  expect(getReadableTextColor(color)).toBe(expected);
});
