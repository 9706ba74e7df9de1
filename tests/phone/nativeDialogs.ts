import { AppState, type AppStateStatus, NativeModules, Platform } from 'react-native';
import { dialogQueue } from '../../src/platform/dialogs/dialogQueue';
import { NativeDialogs, waitForMainThread } from '../support/NativeDialogs';

let lockScreens: object[] = [];
const dialogs = new NativeDialogs(() => lockScreens);
NativeModules.DialogManagerAndroid = dialogs.DialogManagerAndroid;
Object.assign(NativeModules.AlertManager, dialogs.AlertManager);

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
    return dialogs.visible.map(({ title }) => title);
  },
  async press(text: string): Promise<void> {
    await waitForMainThread();
    dialogs.press(text);
  },
  async lock(): Promise<void> {
    await waitForMainThread();
    dialogQueue.lock(true);
    lockScreens = [{}];
  },
  unlock(): void {
    lockScreens = [];
    dialogQueue.lock(false);
  },
  /** iOS first reports 'inactive'. On Android the JavaScript side is notified later than the native one. */
  async leaveApp(): Promise<void> {
    if (Platform.OS === 'ios') {
      emitAppState('inactive');
      await waitForMainThread();
    }
    dialogs.isInForeground = false;
    await waitForMainThread();
    emitAppState('background');
  },
  /** `isCleared`: Android has destroyed the activity and its dialogs in the meantime. */
  async returnToApp({ isCleared = false } = {}): Promise<void> {
    if (isCleared && Platform.OS === 'android') dialogs.closeAll();
    dialogs.isInForeground = true;
    await waitForMainThread();
    emitAppState('active');
  },
};
