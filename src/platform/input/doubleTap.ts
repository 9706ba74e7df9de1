/**
 * Nobody has seen, let alone read, what opened in less than these milliseconds: a tap was meant for what was
 * there before.
 */
export const FIRST_MOMENT = 500;

/** How far a finger strays that taps the same place twice, in points. */
export const STRAYING = 40;
