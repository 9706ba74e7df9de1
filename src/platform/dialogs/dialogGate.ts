import type { DialogButton } from '@/platform/types';

let isHeld = false;
let waiting: (() => void)[] = [];

/** While the app is locked, the dialogs of the screens beneath wait. */
export const dialogGate = {
  isHeld: (): boolean => isHeld,

  pass(open: () => void): void {
    if (isHeld) waiting.push(open);
    else open();
  },

  /**
   * The buttons of a dialog that may still be open when the app locks. An answer given then doesn't count: the
   * question is asked again.
   */
  guard(buttons: DialogButton[] | undefined, askAgain: () => void): DialogButton[] | undefined {
    return buttons?.map(({ onPress, ...button }) => ({
      ...button,
      onPress: (value?: never) => (isHeld ? askAgain() : onPress?.(value)),
    }));
  },

  hold(held: boolean): void {
    isHeld = held;
    if (held) return;
    const opening = waiting;
    waiting = [];
    for (const open of opening) open();
  },
};
