/*
 * Tests how dialogs queue up: they are shown one at a time, survive while the app is away or
 * locked, and ignore touches that come too soon. `phone` plays the system that shows and presses
 * them, and `answers` records which buttons took effect. Time stands still unless a test advances
 * `now`.
 */
import { Platform } from 'react-native';
import { showDialog, showDialogOverLock } from '../../src/platform/dialogs/dialogs';
import { isAccidentalTouch } from '../../src/platform/input/ignoreFirstTouches';
import { phone } from './nativeDialogs';

let now = 0;
const answers: string[] = [];
const showQuestion = (title: string, show = showDialog) =>
  show(title, 'It matters', [
    { text: 'Cancel', style: 'cancel', onPress: () => answers.push(`not ${title}`) },
    { text: 'Yes', onPress: () => answers.push(title) },
  ]);

async function answer(text = 'Yes') {
  await phone.dialogs();
  // The dialog must be visible before the clock moves on, since a press soon after it opened is
  // ignored.
  now += 1000; // time to read it
  await phone.press(text);
}

beforeEach(() => {
  jest.spyOn(performance, 'now').mockImplementation(() => now);
  // `now` isn't reset, so time doesn't run backwards between tests.
  answers.length = 0;
});

test('each dialog waits for the answer to the one before', async () => {
  showQuestion('Sent');
  showDialog('Told');
  showQuestion('Backed up');
  expect(await phone.dialogs()).toEqual(['Sent']);
  await answer();
  expect(await phone.dialogs()).toEqual(['Told']);
  await answer('OK');
  await answer('Cancel');
  expect(answers).toEqual(['Sent', 'not Backed up']);
  expect(await phone.dialogs()).toEqual([]);
});

// The app is left before the dialog is requested, right after that, or once it is visible. In no
// case may the dialog get lost or count as answered.
test.each([
  ['opens while the app is away', () => phone.leaveApp().then(() => showQuestion('Restored'))],
  ['opens as the app leaves', () => (showQuestion('Restored'), phone.leaveApp())],
  [
    'was open before',
    async () => (showQuestion('Restored'), await phone.dialogs(), phone.leaveApp()),
  ],
])('a dialog that %s is shown when it returns', async (_when, leave) => {
  await leave();
  await phone.returnToApp({ isCleared: true });
  expect(await phone.dialogs()).toEqual(['Restored']);
  expect(answers).toEqual([]);
  await answer();
  expect(answers).toEqual(['Restored']);
  expect(await phone.dialogs()).toEqual([]);
});

test('a tap right after the dialog opened does not answer it', async () => {
  showQuestion('Delete everything');
  // 300 ms are too short for an answer; `answer` below adds another 1000 and succeeds.
  now += 300;
  await phone.press('Yes');
  expect(answers).toEqual([]);
  expect(await phone.dialogs()).toEqual(['Delete everything']);
  await answer();
  expect(answers).toEqual(['Delete everything']);
});

test('a double tap asks once, even if the second tap comes before the dialog is visible', async () => {
  const tap = () => {
    const nativeEvent = { pageX: 100, pageY: 600, timestamp: now };
    if (!isAccidentalTouch({ nativeEvent } as never)) showQuestion('Remove the asset');
  };
  tap();
  // The second tap, 150 ms later at the same place, has to be recognised as accidental, or a
  // second dialog would remain after the answer.
  now += 150;
  tap();
  await answer();
  expect(await phone.dialogs()).toEqual([]);
});

test('while the app is locked only dialogs of the lock screen can be answered', async () => {
  showQuestion('Delete the account');
  showQuestion('Claimed');
  await phone.lock();
  showQuestion('Reset', showDialogOverLock);
  if (Platform.OS === 'ios') await answer(); // iOS keeps an open dialog above the lock screen, but its answer is ignored
  expect(await phone.dialogs()).toEqual(['Reset']);
  await answer();
  expect(answers).toEqual(['Reset']);
  expect(await phone.dialogs()).toEqual([]);

  // Both questions from before the lock come back now, including the one that was pressed on iOS
  // meanwhile. The answers are sorted, as their order doesn't matter here.
  phone.unlock();
  await answer();
  await answer();
  expect(answers.sort()).toEqual(['Claimed', 'Delete the account', 'Reset']);
});

test('a dialog that the lock screen covered can be answered afterwards', async () => {
  showQuestion('Delete the account');
  await phone.lock();
  phone.unlock();
  await answer();
  expect(answers).toEqual(['Delete the account']);
  expect(await phone.dialogs()).toEqual([]);
});
