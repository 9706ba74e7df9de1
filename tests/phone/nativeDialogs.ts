import { AppState, type AppStateStatus, NativeModules, Platform } from 'react-native';
import { dialogQueue } from '../../src/platform/dialogs/dialogQueue';

interface NativeDialog {
  title: string;
  buttons: string[];
  press: (button: number) => void;
  /** Called when Android closes the dialog itself. */
  closed: () => void;
}

let isInForeground = true;
let dialogs: NativeDialog[] = [];
let dialogsBelowLock: NativeDialog[] = [];

/** Native code runs on another thread, so the app may be in the background by then. */
const onMainThread = (task: () => void) => setImmediate(task);

const [clicked, dismissed] = ['buttonClicked', 'dismissed'];
const [buttonPositive, buttonNegative, buttonNeutral] = [-1, -2, -3];

/** Android shows one dialog at a time. It closes it for the next one, and drops dialogs that open in the background. */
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
      if (!isInForeground) return;
      for (const { closed } of [...dialogsBelowLock.splice(0), ...dialogs]) closed();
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

/** iOS shows each dialog above the others. */
NativeModules.AlertManager.alertWithArgs = (
  args: { title: string; buttons: Record<string, string>[] },
  answer: (key: string) => void,
) =>
  onMainThread(() => {
    if (!isInForeground) return;
    const buttons = args.buttons.flatMap((button) => Object.values(button));
    const press = (button: number) => answer(Object.keys(args.buttons[button]!)[0]!);
    dialogs = [...dialogs, { title: args.title, buttons, press, closed: () => {} }];
  });

const waitForMainThread = () => new Promise<void>((done) => onMainThread(done));

function emitAppState(state: AppStateStatus) {
  AppState.currentState = state;
  for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
    if (event === 'change') listener(state);
}

/** Simulates the phone's native dialogs, and switching between apps. */
export const phone = {
  /** Returns the titles of the visible dialogs, the topmost last. */
  async dialogs(): Promise<string[]> {
    await waitForMainThread();
    return dialogs.map(({ title }) => title);
  },
  async press(text: string): Promise<void> {
    await waitForMainThread();
    const dialog = dialogs.pop()!;
    dialog.press(dialog.buttons.indexOf(text));
  },
  /** The lock screen covers open dialogs on Android, but not on iOS. */
  async lock(): Promise<void> {
    await waitForMainThread();
    dialogQueue.lock(true);
    if (Platform.OS === 'android') dialogsBelowLock = dialogs.splice(0);
  },
  unlock(): void {
    dialogs.unshift(...dialogsBelowLock.splice(0));
    dialogQueue.lock(false);
  },
  /** iOS first reports 'inactive'. On Android the JavaScript side is notified later than the native one. */
  async leaveApp(): Promise<void> {
    if (Platform.OS === 'ios') {
      emitAppState('inactive');
      await waitForMainThread();
    }
    isInForeground = false;
    await waitForMainThread();
    emitAppState('background');
  },
  /** `isCleared`: Android has destroyed the activity and its dialogs in the meantime. */
  async returnToApp({ isCleared = false } = {}): Promise<void> {
    if (isCleared && Platform.OS === 'android')
      for (const { closed } of dialogs.splice(0)) closed();
    isInForeground = true;
    await waitForMainThread();
    emitAppState('active');
  },
};
