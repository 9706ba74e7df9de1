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
let openedByItself = false;

/** Whether new content has appeared by itself, and nobody can have read it yet. */
const isSurprise = () => openedByItself && performance.now() - openedAt < IGNORED_TOUCH_MS;

/**
 * Call this whenever new content appears under the finger. If that happens `byItself`, for example for a dApp, no touch
 * is meant for it, wherever it is, and a phone that recognises its owner's face would sign at once.
 */
export function ignoreFirstTouches(byItself = isSurprise()): void {
  openingTouch = lastTouch;
  openedAt = performance.now();
  openedByItself = byItself;
}

/**
 * For the root view's `onStartShouldSetResponderCapture`: captures the second tap of a double tap, so that it can't
 * press what the first tap has opened or uncovered. A tap in another place is intended, unless the content has appeared
 * by itself.
 */
export function isAccidentalTouch({ nativeEvent }: GestureResponderEvent): boolean {
  const { pageX: x, pageY: y, timestamp: at } = nativeEvent;
  lastTouch = { x, y, at };
  if (isSurprise()) return true;
  if (!openingTouch) return false;
  const isSamePlace = Math.hypot(x - openingTouch.x, y - openingTouch.y) < DOUBLE_TAP_RADIUS;
  const isSoon = Math.min(at - openingTouch.at, performance.now() - openedAt) < IGNORED_TOUCH_MS;
  if (isSamePlace && isSoon) return true;
  openingTouch = undefined;
  return false;
}
