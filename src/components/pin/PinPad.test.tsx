import { render } from '@testing-library/react-native';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { isAccidentalTouch } from '@/platform/input/ignoreFirstTouches';
import { PinPad } from './PinPad';

let now = 0;
beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(performance, 'now').mockImplementation(() => now);
});

/** Whether a tap on one and the same place, so long after the last one, reaches what is there. */
function tapReaches(wait: number): boolean {
  now += wait;
  return !isAccidentalTouch({
    nativeEvent: { pageX: 100, pageY: 600, timestamp: now },
  } as never);
}

test('equal digits count while the screen beneath changes, and the last one presses nothing of it', async () => {
  const chat = (title: string, isAsking = true) => (
    <>
      <UniversalHeader title={title} showAccountSelector={false} />
      {isAsking && <PinPad onDigit={() => {}} onBackspace={() => {}} />}
    </>
  );
  const { rerender } = await render(chat('KC7YIE...4M3E'));
  expect(tapReaches(1000)).toBe(true);
  await rerender(chat('bob.zun'));
  expect(tapReaches(200)).toBe(true);

  await rerender(chat('bob.zun', false));
  expect(tapReaches(200)).toBe(false);
  expect(tapReaches(1000)).toBe(true);
  await rerender(chat('carol.zun', false));
  expect(tapReaches(200)).toBe(false);
});
