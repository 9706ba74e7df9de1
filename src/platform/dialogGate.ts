let isHeld = false;
let waiting: (() => void)[] = [];

/** While the app is locked, the dialogs of the screens beneath wait. */
export const dialogGate = {
  pass(open: () => void): void {
    if (isHeld) waiting.push(open);
    else open();
  },

  hold(held: boolean): void {
    isHeld = held;
    if (held) return;
    const opening = waiting;
    waiting = [];
    for (const open of opening) open();
  },
};
