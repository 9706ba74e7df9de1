import { AppState, type AppStateStatus, NativeModules, Platform } from 'react-native';
import { dialogQueue } from '../../src/platform/dialogs/dialogQueue';

interface NativeDialog {
  title: string;
  buttons: string[];
  press: (button: number) => void;
  /** Android tells that it has closed a dialog itself. */
  closed: () => void;
}

let isInFront = true;
let dialogs: NativeDialog[] = [];
/** What lies beneath the lock screen. */
let covered: NativeDialog[] = [];

/** Native code runs on a thread of its own: by then the app may have left the screen. */
const onMainThread = (task: () => void) => setImmediate(task);

const [clicked, dismissed] = ['buttonClicked', 'dismissed'];
const [buttonPositive, buttonNegative, buttonNeutral] = [-1, -2, -3];

/** Has one dialog, which the next one closes, and forgets those that open while the app is away. */
NativeModules.DialogManagerAndroid = {
  getConstants: () => ({
    buttonClicked: clicked,
    dismissed,
    buttonPositive,
    buttonNegative,
    buttonNeutral,
  }),
  showAlert(
    config: Record<string, string>,
    _onError: unknown,
    onAction: (action: string, button?: number) => void,
  ) {
    const keys = { buttonNeutral, buttonNegative, buttonPositive };
    const offered = Object.entries(keys).filter(([name]) => name in config);
    onMainThread(() => {
      if (!isInFront) return;
      for (const { closed } of [...covered.splice(0), ...dialogs]) closed();
      const dialog = {
        title: config.title!,
        buttons: offered.map(([name]) => config[name]!),
        press: (button: number) => onAction(clicked!, offered[button]![1]),
        closed: () => onAction(dismissed!),
      };
      dialogs = [dialog];
    });
  },
};

/** Lays each dialog over the others, in a window that the screen shows only while the app is in front. */
NativeModules.AlertManager.alertWithArgs = (
  args: { title: string; buttons: Record<string, string>[] },
  answer: (key: string) => void,
) =>
  onMainThread(() => {
    if (!isInFront) return;
    const buttons = args.buttons.flatMap((button) => Object.values(button));
    const press = (button: number) => answer(Object.keys(args.buttons[button]!)[0]!);
    dialogs = [...dialogs, { title: args.title, buttons, press, closed: () => {} }];
  });

const mainThread = () => new Promise<void>((done) => onMainThread(done));

function tell(state: AppStateStatus) {
  AppState.currentState = state;
  for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
    if (event === 'change') listener(state);
}

/** The dialogs of a phone, and its home button. */
export const phone = {
  /** The titles on the screen, the uppermost last. */
  async dialogs(): Promise<string[]> {
    await mainThread();
    return dialogs.map(({ title }) => title);
  },
  async press(text: string): Promise<void> {
    await mainThread();
    const dialog = dialogs.pop()!;
    dialog.press(dialog.buttons.indexOf(text));
  },
  /** The lock screen comes up above what is open on Android, and beneath it on iOS. */
  async lock(): Promise<void> {
    await mainThread();
    dialogQueue.lock(true);
    if (Platform.OS === 'android') covered = dialogs.splice(0);
  },
  unlock(): void {
    dialogs.unshift(...covered.splice(0));
    dialogQueue.lock(false);
  },
  /** On iOS with a moment in between. On Android the app hears of it later than its native half. */
  async leaveApp(): Promise<void> {
    if (Platform.OS === 'ios') {
      tell('inactive');
      await mainThread();
    }
    isInFront = false;
    await mainThread();
    tell('background');
  },
  /** Android may have cleared the screen away meanwhile, and its dialog with it. */
  async returnToApp({ isCleared = false } = {}): Promise<void> {
    if (isCleared && Platform.OS === 'android')
      for (const { closed } of dialogs.splice(0)) closed();
    isInFront = true;
    await mainThread();
    tell('active');
  },
};
