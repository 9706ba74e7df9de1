import {
  ignoreFirstTouches,
  ignoreTouchesUntilRead,
  isAccidentalTouch,
  isTouchBeforeReading,
} from './ignoreFirstTouches';

/** Returns whether a touch at this time reaches the screen. A busy app hears of it later. */
function touch(at: number, { x = 100, heardAt = at } = {}): boolean {
  jest.mocked(performance.now).mockReturnValue(heardAt);
  return !isAccidentalTouch({ nativeEvent: { pageX: x, pageY: 600, timestamp: at } } as never);
}
function open(at: number) {
  jest.mocked(performance.now).mockReturnValue(at);
  ignoreFirstTouches();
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

test('a screen that opened by itself gets no touch before it can be read, even if it appears slowly', () => {
  const reaches = (at: number) =>
    !isTouchBeforeReading({ nativeEvent: { timestamp: at } } as never);
  jest.mocked(performance.now).mockReturnValue(start);
  ignoreTouchesUntilRead();
  open(start + 2000); // its content
  expect(reaches(start + 2400)).toBe(false);
  expect(reaches(start + 2600)).toBe(true);
  open(start + 3000); // what this touch has opened
  expect(reaches(start + 3100)).toBe(true);
});
