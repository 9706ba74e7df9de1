import type { GestureResponderEvent } from 'react-native';
import { onForeground } from '@/platform/runtime/foreground';
import { IGNORED_TOUCH_MS, DOUBLE_TAP_RADIUS } from './doubleTap';

interface Touch {
  x: number;
  y: number;
  /** The time of the touch itself: a busy app receives the event later. */
  at: number;
}

let lastTouch: Touch | undefined;
/** The last touch before the new content appeared. Cleared once a touch has reached that content. */
let openingTouch: Touch | undefined;
let openedAt = 0;
/** When a screen has opened by itself, or changed since then. Undefined once it was touched. */
let unreadSince: number | undefined;
let hasStarted = false;
const startReading = () => unreadSince !== undefined && ignoreTouchesUntilRead();

/** Call this whenever new content appears under the finger. */
export function ignoreFirstTouches(): void {
  openingTouch = lastTouch;
  openedAt = performance.now();
  startReading();
}

/** Call this when a screen opens by itself, for example for a dApp: no touch is meant for it until it can be read. */
export function ignoreTouchesUntilRead(): void {
  unreadSince = performance.now();
  if (!hasStarted) onForeground(startReading); // it may have opened in the background
  hasStarted = true;
}

/**
 * Whether a touch is the second tap of a double tap, which must not press what the first tap has opened or uncovered. A
 * tap in another place is intended.
 */
export function isAccidentalTouch({ nativeEvent }: GestureResponderEvent): boolean {
  const { pageX: x, pageY: y, timestamp: at } = nativeEvent;
  lastTouch = { x, y, at };
  if (!openingTouch) return false;
  const isSamePlace = Math.hypot(x - openingTouch.x, y - openingTouch.y) < DOUBLE_TAP_RADIUS;
  const isSoon = Math.min(at - openingTouch.at, performance.now() - openedAt) < IGNORED_TOUCH_MS;
  if (isSamePlace && isSoon) return true;
  openingTouch = undefined;
  return false;
}

/**
 * Whether a touch was meant for what was there before a screen has opened by itself, wherever it is. One touch could sign
 * what a dApp asks for, as a phone that recognises its owner's face asks nothing more.
 */
export function isTouchBeforeReading({ nativeEvent }: GestureResponderEvent): boolean {
  if (unreadSince === undefined) return false;
  const isTooSoon = nativeEvent.timestamp - unreadSince < IGNORED_TOUCH_MS;
  if (!isTooSoon) unreadSince = undefined;
  return isTooSoon;
}
