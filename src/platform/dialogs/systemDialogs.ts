import { Alert, Platform } from 'react-native';
import { isInForeground, onForeground } from '@/platform/runtime/foreground';
import { IGNORED_TOUCH_MS } from '@/platform/input/doubleTap';
import { ignoreFirstTouches } from '@/platform/input/ignoreFirstTouches';
import { type Dialog, dialogQueue } from './dialogQueue';

let hasStarted = false;
/** The dialog on screen. Showing the same dialog again creates a new object. */
let shown: { dialog: Dialog; since: number } | undefined;

/**
 * Starts to show the queue's dialogs with the system's alerts, each again until it is answered: Android drops an alert
 * that opens while the app is in the background, and closes an open alert when another one opens.
 */
export function showSystemDialogs(): void {
  if (hasStarted) return;
  hasStarted = true;
  dialogQueue.subscribe(showNext);
  onForeground(showAgain);
}

function showNext(): void {
  const [next] = dialogQueue.visible();
  if (!next || !isInForeground()) return;
  // On Android the lock screen covers an open dialog, so the lock screen's own dialogs can't wait for its answer
  const isBeneathLock =
    Platform.OS === 'android' && next.isOverLock && shown?.dialog.isOverLock === false;
  if (!shown || isBeneathLock) show(next);
}

function show(dialog: Dialog): void {
  const { title, message, buttons, options } = dialog;
  const showing = { dialog, since: performance.now() };
  shown = showing;

  const close = (isAnswer: boolean, action?: () => void) => {
    if (shown !== showing) return; // closed because it was shown again
    shown = undefined;
    const wasRead = performance.now() - showing.since >= IGNORED_TOUCH_MS;
    if (isAnswer && wasRead) dialogQueue.answer(dialog, action);
    showNext();
  };
  const alertButtons = buttons.map(({ onPress, ...button }) => ({
    ...button,
    onPress: (value?: never) => close(true, () => onPress?.(value)),
  }));
  // A dialog that can't be cancelled can still be closed by the system, for example with the screen below it
  const onDismiss = () =>
    close(options?.cancelable === true && isInForeground(), options?.onDismiss);
  Alert.alert(title, message, alertButtons, { ...options, onDismiss });
  ignoreFirstTouches(); // the second tap of a double tap can come before the dialog covers the button
}

/** Android doesn't tell whether a dialog is still open, so it is shown again, which replaces an open one. */
function showAgain(): void {
  if (Platform.OS === 'android') shown = undefined;
  showNext();
}
