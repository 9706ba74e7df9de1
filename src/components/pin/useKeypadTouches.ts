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

/** The touches of this key. When several keys are touched at the same moment, iOS reports all touches to each of them. */
function ownTouches({ changedTouches, targetTouches = changedTouches }: TouchEvent) {
  const ids = targetTouches.map(({ identifier }) => identifier);
  return changedTouches.filter(({ identifier }) => ids.includes(identifier));
}

/**
 * Finds the key under each finger. This is needed because while one finger is on a key, phones report all further touches
 * to that key, wherever they are. Their positions relative to the key are wrong, so they are calculated from the page.
 *
 * Touches that don't reach any key are reported by the `KeypadArea`.
 *
 * `pitch` is the distance from one key to the next, including the `gap` between them.
 */
export function useKeypadTouches(
  pad: RefObject<ComponentRef<typeof View> | null>,
  pitch: Distance,
  gap: Distance,
  onKey: (row: number, column: number) => void,
) {
  /** The position of the keypad on the page. */
  const padOrigin = useRef<Distance>(undefined);
  const lastKeyEvent = useRef<NativeTouchEvent>(undefined);

  const pressKeyAt = ({ pageX, pageY }: NativeTouchEvent, { x, y }: Distance) => {
    const indexOf = (distance: number, axis: 'x' | 'y') =>
      Math.floor((distance + gap[axis] / 2) / pitch[axis]);
    onKey(indexOf(pageY - y, 'y'), indexOf(pageX - x, 'x'));
  };

  const areaRef = use(KeypadAreaContext);
  const handleOutsideTouch = useEffectEvent(({ nativeEvent }: GestureResponderEvent) => {
    if (nativeEvent.touches.length < 2 || nativeEvent === lastKeyEvent.current) return;
    pad.current?.measure((_x, _y, _width, _height, x, y) => {
      for (const touch of ownTouches(nativeEvent)) pressKeyAt(touch, { x, y });
    });
  });
  useEffect(() => {
    if (!areaRef || Platform.OS === 'web') return; // in a browser, each key gets its own touches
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
