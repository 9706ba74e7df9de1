import type { GestureResponderEvent } from 'react-native';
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

/** Call this whenever new content appears under the finger. */
export function ignoreFirstTouches(): void {
  openingTouch = lastTouch;
  openedAt = performance.now();
}

/**
 * For the root view's `onStartShouldSetResponderCapture`: captures the second tap of a double tap, so that it can't
 * press what the first tap has opened or uncovered. A tap in another place is intended.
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
