import { type ComponentRef, type RefObject, use, useEffect, useEffectEvent, useRef } from 'react';
import {
  type GestureResponderEvent,
  type NativeTouchEvent,
  Platform,
  type View,
} from 'react-native';

import { KeypadAreaContext } from './KeypadArea';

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
 * On Android that holds for a first finger beside the keys as well, of which the `KeypadArea` tells.
 *
 * `pitch` is how far one key lies from the next, `gap` what is free between them.
 */
export function useKeypadTouches(
  pad: RefObject<ComponentRef<typeof View> | null>,
  pitch: Distance,
  gap: Distance,
  onKey: (row: number, column: number) => void,
) {
  /** Of the pad, on the page. */
  const padOrigin = useRef<Distance>(undefined);
  const lastKeyEvent = useRef<NativeTouchEvent>(undefined);

  const pressKeyAt = ({ pageX, pageY }: NativeTouchEvent, { x, y }: Distance) => {
    const indexOf = (distance: number, axis: 'x' | 'y') =>
      Math.floor((distance + gap[axis] / 2) / pitch[axis]);
    onKey(indexOf(pageY - y, 'y'), indexOf(pageX - x, 'x'));
  };

  const areaRef = use(KeypadAreaContext);
  const handleOutsideTouch = useEffectEvent(({ nativeEvent }: GestureResponderEvent) => {
    const { touches, changedTouches } = nativeEvent;
    if (touches.length < 2 || nativeEvent === lastKeyEvent.current) return;
    pad.current?.measure((_x, _y, _width, _height, x, y) => {
      for (const touch of changedTouches) pressKeyAt(touch, { x, y });
    });
  });
  useEffect(() => {
    if (!areaRef || Platform.OS !== 'android') return;
    areaRef.current = (event) => handleOutsideTouch(event);
    return () => void (areaRef.current = undefined);
  }, [areaRef]);

  return (row: number, column: number, { nativeEvent }: GestureResponderEvent) => {
    lastKeyEvent.current = nativeEvent;
    for (const touch of ownTouches(nativeEvent)) {
      if (nativeEvent.touches.length === 1 || !padOrigin.current) {
        const x = touch.pageX - touch.locationX - column * pitch.x;
        padOrigin.current = { x, y: touch.pageY - touch.locationY - row * pitch.y };
      }
      pressKeyAt(touch, padOrigin.current);
    }
  };
}
