import { render } from '@testing-library/react-native';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { isAccidentalTouch } from '@/platform/input/ignoreFirstTouches';
import { PinPad } from './PinPad';

let now = 0;
beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(performance, 'now').mockImplementation(() => now);
});

/** Taps the same place again after some ms. Returns whether the tap is accepted, and not ignored as accidental. */
function isTapAccepted(wait: number): boolean {
  now += wait;
  return !isAccidentalTouch({
    nativeEvent: { pageX: 100, pageY: 600, timestamp: now },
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
