import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { AnimatedQRService } from '@/utils/codecs/animatedQr';
import { AnimatedQRScanner } from './AnimatedQRScanner';

let show: (data: string) => void;
jest.mock('expo-camera', () => ({
  useCameraPermissions: () => [{ granted: true }, jest.fn()],
  CameraView: (props: { onBarcodeScanned: (code: { data: string }) => void }) => {
    show = (data) => props.onBarcodeScanned({ data });
    return null;
  },
}));

const onScan = jest.fn<void, [string, () => void]>();
const text = 'A long text. '.repeat(100);
const { frames } = AnimatedQRService.encode(text);

/** Each code is before the camera for a quarter of a second and is read ten times meanwhile. */
async function see(...codes: string[]) {
  for (const code of codes)
    for (let i = 0; i < 10; i++) {
      await act(async () => show(code));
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

test('a plain code is handed over once, until it is told to go on', async () => {
  await see('first', 'second');
  expect(onScan.mock.calls.map(([data]) => data)).toEqual(['first']);
  await act(async () => onScan.mock.lastCall![1]());
  await see('second', 'second');
  expect(onScan.mock.calls.map(([data]) => data)).toEqual(['first', 'second']);
});

test('a text in several codes is handed over when all of them were seen', async () => {
  await see(...frames.slice(1));
  const count = frames.length - 1;
  const percent = Math.round((count / frames.length) * 100);
  expect(screen.getByText(`${percent}% • ${count} frames`)).toBeOnTheScreen();
  expect(onScan).not.toHaveBeenCalled();
  await see(...frames);
  expect(onScan.mock.calls.map(([data]) => data)).toEqual([text]);
});

test('a signer phone whose clock is set right meanwhile reads on', async () => {
  await see('a request that looks as if it were from the past');
  jest.setSystemTime(Date.now() - 3_600_000);
  await act(async () => onScan.mock.lastCall![1]());
  await see('the next one');
  expect(onScan).toHaveBeenLastCalledWith('the next one', expect.anything());
});

test('the scanner can be made to start again', async () => {
  await see(...frames.slice(1));
  await fireEvent.press(screen.getByRole('button', { name: 'Reset Scanner' }));
  await see(frames[0]!);
  expect(screen.getByText(/• 1 frames$/)).toBeOnTheScreen();
});
