import { ignoreFirstTouches, isAccidentalTouch } from './ignoreFirstTouches';

/** Returns whether a touch at this time reaches the screen. A busy app hears of it later. */
function touch(at: number, { x = 100, heardAt = at } = {}): boolean {
  jest.mocked(performance.now).mockReturnValue(heardAt);
  return !isAccidentalTouch({ nativeEvent: { pageX: x, pageY: 600, timestamp: at } } as never);
}
function open(at: number, byItself?: boolean) {
  jest.mocked(performance.now).mockReturnValue(at);
  ignoreFirstTouches(byItself);
}

let start = 0;
beforeEach(() => (start += 10_000));

test.each<[string, boolean, (at: number) => boolean]>([
  ['the second tap of a double tap', false, (at) => touch(at + 280)],
  ['the third tap of a triple tap', false, (at) => (touch(at + 280), touch(at + 400))],
  [
    'the second tap of a double tap, reported late by a busy app',
    false,
    (at) => touch(at + 280, { heardAt: at + 2000 }),
  ],
  ['a tap in another place', true, (at) => touch(at + 280, { x: 180 })],
  ['a later tap', true, (at) => touch(at + 700)],
  [
    'the second of two equal PIN digits',
    true,
    (at) => (touch(at + 250, { x: 180 }), touch(at + 350, { x: 180 })),
  ],
])('%s reaches the view that the first tap opened: %s', (_what, reaches, next) => {
  touch(start);
  open(start + 50);
  expect(next(start)).toBe(reaches);
});

test('a tap does not reach a view that opened long after the previous tap, but just now', () => {
  touch(start);
  open(start + 2000);
  expect(touch(start + 2100)).toBe(false);
});

test('no tap reaches a screen that opened by itself until it can be read, also if it changes at first', () => {
  touch(start);
  open(start + 2000, true);
  expect(touch(start + 2100, { x: 300 })).toBe(false);
  open(start + 2300);
  expect(touch(start + 2700, { x: 200 })).toBe(false);
  expect(touch(start + 2900, { x: 200 })).toBe(true);
});
