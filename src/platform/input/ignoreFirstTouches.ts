import type { GestureResponderEvent } from 'react-native';
import { FIRST_MOMENT, STRAYING } from './doubleTap';

interface Touch {
  x: number;
  y: number;
  /** By the clock of the screen: a busy app hears of a touch late. */
  at: number;
}

let lastTouch: Touch | undefined;
/** The touch that led to what is there now, until another one has reached that. */
let opening: Touch | undefined;
let openedAt = 0;

/** Something else lies under the fingers from now on. */
export function ignoreFirstTouches(): void {
  opening = lastTouch;
  openedAt = performance.now();
}

/**
 * For the outermost view's `onStartShouldSetResponderCapture`: takes the second tap of a double tap from
 * what the first one has opened or uncovered. Whoever moved the finger means what is there now.
 */
export function takesSecondTap({ nativeEvent }: GestureResponderEvent): boolean {
  const { pageX: x, pageY: y, timestamp: at } = nativeEvent;
  lastTouch = { x, y, at };
  if (!opening) return false;
  const isSamePlace = Math.hypot(x - opening.x, y - opening.y) < STRAYING;
  const isSoon = Math.min(at - opening.at, performance.now() - openedAt) < FIRST_MOMENT;
  if (isSamePlace && isSoon) return true;
  opening = undefined;
  return false;
}
