import { useRef } from 'react';
import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';

interface Distance {
  x: number;
  y: number;
}

type TouchEvent = NativeTouchEvent & { targetTouches?: readonly NativeTouchEvent[] };

/** iOS tells each key that is touched in one moment of all these fingers. */
function ownTouches({ changedTouches, targetTouches = changedTouches }: TouchEvent) {
  const ids = targetTouches.map(({ identifier }) => identifier);
  return changedTouches.filter(({ identifier }) => ids.includes(identifier));
}

/**
 * Finds the key under each finger. While one finger is on a key, phones give that key all others too, wherever
 * they come down; and where a finger is on a view, they tell truly of the first one alone.
 *
 * `pitch` is how far one key lies from the next, `gap` what is free between them.
 */
export function useFingers(
  pitch: Distance,
  gap: Distance,
  onKey: (row: number, column: number) => void,
) {
  /** Of the pad, on the page. */
  const corner = useRef<Distance>(undefined);

  return (row: number, column: number, { nativeEvent }: GestureResponderEvent) => {
    for (const { pageX, pageY, locationX, locationY } of ownTouches(nativeEvent)) {
      if (nativeEvent.touches.length === 1 || !corner.current) {
        const x = pageX - locationX - column * pitch.x;
        corner.current = { x, y: pageY - locationY - row * pitch.y };
      }
      const { x, y } = corner.current;
      const place = (distance: number, axis: 'x' | 'y') =>
        Math.floor((distance + gap[axis] / 2) / pitch[axis]);
      onKey(place(pageY - y, 'y'), place(pageX - x, 'x'));
    }
  };
}
