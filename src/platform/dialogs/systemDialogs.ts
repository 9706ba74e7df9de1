import { Alert, Platform } from 'react-native';
import { isInFront, onForeground } from '@/platform/runtime/foreground';
import { FIRST_MOMENT } from '@/platform/input/doubleTap';
import type { ShowDialog } from '@/platform/types';
import { dialogGate } from './dialogGate';

interface Asked {
  dialog: Parameters<ShowDialog>;
  isOverLock: boolean;
}

/** All that are unanswered, the one on the screen included. */
let asked: readonly Asked[] = [];
/** One object for each time that a dialog is shown. */
let shown: { since: number; isOverLock: boolean } | undefined;
let isWatching = false;

/**
 * Shows the system's dialogs one after the other, and each until a person has answered it. Android forgets
 * one that opens while the app is away, and closes an open one for the next.
 */
export function showInTurn(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
  if (!isWatching) onForeground(showAgain);
  isWatching = true;
  asked = [...asked, { dialog, isOverLock }];
  showNext();
}

/** Android's lock screen comes up above an open dialog: nobody can answer that, and the lock's own can't wait for it. */
const isOutOfReach = () =>
  Platform.OS === 'android' && dialogGate.isHeld() && shown?.isOverLock === false;

function showNext(): void {
  if (!isInFront() || (shown && !isOutOfReach())) return;
  const next = asked.find(({ isOverLock }) => isOverLock || !dialogGate.isHeld());
  if (next) show(next);
  else if (asked.length > 0) dialogGate.pass(showNext);
}

function show(next: Asked): void {
  const [title, message, buttons = [{ text: 'OK' }], options] = next.dialog;
  const showing = { since: performance.now(), isOverLock: next.isOverLock };
  shown = showing;

  const close = (answer?: () => void) => {
    if (shown !== showing) return; // its next showing has closed it
    shown = undefined;
    const wasRead = performance.now() - showing.since >= FIRST_MOMENT;
    if (answer && wasRead) asked = asked.filter((other) => other !== next);
    showNext();
    if (answer && wasRead) answer();
  };
  const answering = buttons.map(({ onPress, ...button }) => ({
    ...button,
    onPress: (value?: never) => close(() => onPress?.(value)),
  }));
  const onDismiss = () =>
    // Only the system closes one that can't be cancelled, for example with the screen beneath
    close(options?.cancelable && isInFront() ? () => options.onDismiss?.() : undefined);
  Alert.alert(title, message, answering, { ...options, onDismiss });
}

/** Whether Android still has the open one can't be asked. It closes it, if so, for the new showing. */
function showAgain(): void {
  if (Platform.OS === 'android') shown = undefined;
  showNext();
}
