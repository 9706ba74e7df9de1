import { useLayoutEffect } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { ignoreFirstTouches, isAccidentalTouch, isTouchBeforeReading } from './ignoreFirstTouches';

let openKeypads = 0;

/**
 * While a keypad is open, content that changes below it must not block touches: a PIN may contain the same digit twice
 * in a row.
 */
export function ignoreFirstTouchesUnlessTyping(): void {
  if (openKeypads === 0) ignoreFirstTouches();
}

/**
 * For views that open above others: the second tap of a double tap, with which the view was opened or closed, presses
 * nothing else. `contentKey` changes with the content; undefined means that nothing is open.
 */
export function useIgnoreFirstTouches(
  contentKey: string | undefined,
  ignoreTouches = ignoreFirstTouchesUnlessTyping,
): void {
  useLayoutEffect(() => {
    if (contentKey === undefined) return;
    ignoreTouches();
    return ignoreTouches;
  }, [contentKey, ignoreTouches]);
}

/** The same for a keypad. */
export function useIgnoreFirstKeypadTouches(): void {
  useLayoutEffect(() => {
    openKeypads += 1;
    ignoreFirstTouches();
    return () => {
      openKeypads -= 1;
      ignoreFirstTouches();
    };
  }, []);
}

/** For the root view's `onStartShouldSetResponderCapture`: captures touches that were meant for what was there before. */
export const isMisdirectedTouch = (event: GestureResponderEvent): boolean =>
  isAccidentalTouch(event) || (openKeypads === 0 && isTouchBeforeReading(event));
