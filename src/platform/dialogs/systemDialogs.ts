import { Alert, Platform } from 'react-native';
import { isInFront, onForeground } from '@/platform/runtime/foreground';
import { FIRST_MOMENT } from '@/platform/input/doubleTap';
import { type Dialog, dialogQueue } from './dialogQueue';

let isStarted = false;
/** What is on the screen: one object for each time that a dialog is shown. */
let shown: { dialog: Dialog; since: number } | undefined;

/**
 * From now on the system shows the queue's dialogs, and each until a person has answered it. Android forgets one that
 * opens while the app is away, and closes an open one for the next.
 */
export function showSystemDialogs(): void {
  if (isStarted) return;
  isStarted = true;
  dialogQueue.subscribe(showNext);
  onForeground(showAgain);
}

function showNext(): void {
  const [next] = dialogQueue.due();
  if (!next || !isInFront()) return;
  // Android's lock screen comes up above an open dialog: nobody can answer that, and the lock's own can't wait for it
  const isBeneathLock =
    Platform.OS === 'android' && next.isOverLock && shown?.dialog.isOverLock === false;
  if (!shown || isBeneathLock) show(next);
}

function show(dialog: Dialog): void {
  const { title, message, buttons, options } = dialog;
  const showing = { dialog, since: performance.now() };
  shown = showing;

  const close = (isAnswer: boolean, act?: () => void) => {
    if (shown !== showing) return; // its next showing has closed it
    shown = undefined;
    const wasRead = performance.now() - showing.since >= FIRST_MOMENT;
    if (isAnswer && wasRead) dialogQueue.answer(dialog, act);
    showNext();
  };
  const answering = buttons.map(({ onPress, ...button }) => ({
    ...button,
    onPress: (value?: never) => close(true, () => onPress?.(value)),
  }));
  // Only the system closes one that can't be cancelled, for example with the screen beneath
  const onDismiss = () => close(options?.cancelable === true && isInFront(), options?.onDismiss);
  Alert.alert(title, message, answering, { ...options, onDismiss });
}

/** Whether Android still has the open one can't be asked. It closes it, if so, for the new showing. */
function showAgain(): void {
  if (Platform.OS === 'android') shown = undefined;
  showNext();
}
