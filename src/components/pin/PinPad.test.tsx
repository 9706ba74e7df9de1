import { render } from '@testing-library/react-native';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { ignoreTouchesUntilRead } from '@/platform/input/ignoreFirstTouches';
import { isMisdirectedTouch } from '@/platform/input/useIgnoreFirstTouches';
import { PinPad } from './PinPad';

let now = 0;
beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(performance, 'now').mockImplementation(() => now);
});

/** Taps a place, by default the same again, after some ms. Returns whether the tap is accepted, and not ignored as accidental. */
function isTapAccepted(wait: number, x = 100): boolean {
  now += wait;
  return !isMisdirectedTouch({
    nativeEvent: { pageX: x, pageY: 600, timestamp: now },
  } as never);
}

test('repeated digits are accepted while the screen below changes, but a tap after the last one is ignored', async () => {
  const chat = (title: string, isAsking = true) => (
    <>
      <UniversalHeader title={title} showAccountSelector={false} />
      {isAsking && <PinPad onDigit={() => {}} onBackspace={() => {}} />}
    </>
  );
  const { rerender } = await render(chat('KC7YIE...4M3E'));
  expect(isTapAccepted(1000)).toBe(true);
  await rerender(chat('bob.zun'));
  expect(isTapAccepted(200)).toBe(true);

  await rerender(chat('bob.zun', false));
  expect(isTapAccepted(200)).toBe(false);
  expect(isTapAccepted(1000)).toBe(true);
  await rerender(chat('carol.zun', false));
  expect(isTapAccepted(200)).toBe(false);
});

test('a PIN can be typed at once above a screen that has opened by itself', async () => {
  ignoreTouchesUntilRead();
  const { unmount } = await render(<PinPad onDigit={() => {}} onBackspace={() => {}} />);
  expect(isTapAccepted(100, 200)).toBe(true);
  await unmount();
  expect(isTapAccepted(100, 300)).toBe(false);
});
