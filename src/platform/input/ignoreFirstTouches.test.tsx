import { ignoreFirstTouches, takesSecondTap } from './ignoreFirstTouches';

/** Whether a touch reaches what is there, `at` milliseconds after the start. */
function touch(at: number, { x = 100, heardAt = at } = {}): boolean {
  jest.mocked(performance.now).mockReturnValue(heardAt);
  return !takesSecondTap({ nativeEvent: { pageX: x, pageY: 600, timestamp: at } } as never);
}
function open(at: number) {
  jest.mocked(performance.now).mockReturnValue(at);
  ignoreFirstTouches();
}

let start = 0;
beforeEach(() => (start += 10_000));

test.each<[string, boolean, (at: number) => boolean]>([
  ['the second tap of a double tap', false, (at) => touch(at + 280)],
  ['one more after that', false, (at) => (touch(at + 280), touch(at + 400))],
  [
    'a second tap of which a busy app hears late',
    false,
    (at) => touch(at + 280, { heardAt: at + 2000 }),
  ],
  ['a tap elsewhere', true, (at) => touch(at + 280, { x: 180 })],
  ['a tap that may have been aimed', true, (at) => touch(at + 700)],
  [
    'the second of two equal digits',
    true,
    (at) => (touch(at + 250, { x: 180 }), touch(at + 350, { x: 180 })),
  ],
])('%s reaches what the first one opened: %s', (_what, reaches, next) => {
  touch(start);
  open(start + 50);
  expect(next(start)).toBe(reaches);
});

test('an impatient tap does not reach what has opened late', () => {
  touch(start);
  open(start + 2000);
  expect(touch(start + 2100)).toBe(false);
});
