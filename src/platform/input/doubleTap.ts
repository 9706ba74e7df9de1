/** Milliseconds in which nobody can read what has just opened: a tap was meant for what was there before. */
export const IGNORED_TOUCH_MS = 500;

/** How far apart the two taps of a double tap can be, in points. */
export const DOUBLE_TAP_RADIUS = 40;
