import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo, Platform } from 'react-native';
import Toast from 'react-native-toast-message';

import { InertView } from '@/components/ui/overlays/InertView';
import { toastConfig } from '@/components/ui/overlays/toastConfig';
import { LiveText } from './LiveText';

const announce = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions);

/** Returns what VoiceOver or TalkBack was told to say since the last call. */
async function heard() {
  await act(async () => jest.advanceTimersByTime(1000));
  const texts = announce.mock.calls.map(([text]) => text);
  announce.mockClear();
  return texts;
}

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const message = (text: string, isCovered = false) => (
  <InertView isCovered={isCovered}>
    <LiveText testID="text">{text}</LiveText>
  </InertView>
);

test('an iPhone says a text once when it appears, changes or is shown again', async () => {
  const { rerender } = await render(message('Incorrect PIN'));
  expect(await heard()).toEqual(['Incorrect PIN']);
  await rerender(message('Incorrect PIN'));
  expect(await heard()).toEqual([]);
  for (const text of ['Max: 1', 'Max: 15', 'Max: 150']) await rerender(message(text));
  expect(await heard()).toEqual(['Max: 150']);
  await rerender(message(''));
  expect(await heard()).toEqual([]);
  await rerender(message('Max: 150'));
  expect(await heard()).toEqual(['Max: 150']);
});

test('a covered text is not said until it is visible, and then only if it is new', async () => {
  const { rerender } = await render(message('Sending...'));
  expect(await heard()).toEqual(['Sending...']);
  await rerender(message('Sending...', true));
  await rerender(message('Sending...'));
  expect(await heard()).toEqual([]);
  await rerender(message('Sent to Bob', true));
  expect(await heard()).toEqual([]);
  await rerender(message('Sent to Bob'));
  expect(await heard()).toEqual(['Sent to Bob']);
});

test('on Android, the first text is announced and its changes are left to the live region', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const { rerender, getByTestId } = await render(message('Connecting...'));
  const isRegion = () => getByTestId('text').props.accessibilityLiveRegion === 'polite';
  expect([isRegion(), await heard()]).toEqual([false, ['Connecting...']]);
  await rerender(message('Confirm on Ledger'));
  expect([isRegion(), await heard()]).toEqual([true, []]);
  await rerender(message('Connecting...'));
  expect([isRegion(), await heard()]).toEqual([false, ['Connecting...']]);
});

test.each(['success', 'walletConnectSuccess'])('a %s toast is said each time', async (type) => {
  await render(<Toast config={toastConfig} />);
  for (let times = 0; times < 2; times++) {
    await act(async () => Toast.show({ type, text1: 'Signed', text2: 'Return to the dApp.' }));
    expect(await heard()).toEqual(['Signed. Return to the dApp.']);
    await act(async () => Toast.hide());
    expect(await heard()).toEqual([]);
  }
});
