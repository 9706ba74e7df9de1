import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { AnimatedQRService } from '@/utils/codecs/animatedQr';
import { AnimatedQRScanner } from './AnimatedQRScanner';

let scan: (data: string) => void;
jest.mock('expo-camera', () => ({
  useCameraPermissions: () => [{ granted: true }, jest.fn()],
  CameraView: (props: { onBarcodeScanned: (code: { data: string }) => void }) => {
    scan = (data) => props.onBarcodeScanned({ data });
    return null;
  },
}));

const onScan = jest.fn<void, [string, () => void]>();
const text = 'A long text. '.repeat(100);
const { frames } = AnimatedQRService.encode(text);

/** Holds each code in front of the camera for a quarter of a second, in which it is read ten times. */
async function hold(...codes: string[]) {
  for (const code of codes)
    for (let i = 0; i < 10; i++) {
      await act(async () => scan(code));
      jest.advanceTimersByTime(25);
    }
}

beforeEach(async () => {
  for (const level of ['log', 'warn'] as const) jest.spyOn(console, level).mockReturnValue();
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  onScan.mockReset();
  await render(<AnimatedQRScanner onScan={onScan} />);
});
afterEach(() => jest.useRealTimers());

test('a single code is reported once, until scanning is resumed', async () => {
  await hold('first', 'second');
  expect(onScan.mock.calls.map(([data]) => data)).toEqual(['first']);
  await act(async () => onScan.mock.lastCall![1]());
  await hold('second', 'second');
  expect(onScan.mock.calls.map(([data]) => data)).toEqual(['first', 'second']);
});

test('a text in several codes is reported after all of them have been read', async () => {
  await hold(...frames.slice(1));
  const count = frames.length - 1;
  const percent = Math.round((count / frames.length) * 100);
  expect(screen.getByText(`${percent}% • ${count} frames`)).toBeOnTheScreen();
  expect(onScan).not.toHaveBeenCalled();
  await hold(...frames);
  expect(onScan.mock.calls.map(([data]) => data)).toEqual([text]);
});

test('scanning continues after the phone’s clock was set back', async () => {
  await hold('a request that looks as if it were from the past');
  jest.setSystemTime(Date.now() - 3_600_000);
  await act(async () => onScan.mock.lastCall![1]());
  await hold('the next one');
  expect(onScan).toHaveBeenLastCalledWith('the next one', expect.anything());
});

test('the scanner can be reset', async () => {
  await hold(...frames.slice(1));
  await fireEvent.press(screen.getByRole('button', { name: 'Reset Scanner' }));
  await hold(frames[0]!);
  expect(screen.getByText(/• 1 frames$/)).toBeOnTheScreen();
});
