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
export function useFingers(
  pad: RefObject<ComponentRef<typeof View> | null>,
  pitch: Distance,
  gap: Distance,
  onKey: (row: number, column: number) => void,
) {
  /** Of the pad, on the page. */
  const corner = useRef<Distance>(undefined);
  const heardByKey = useRef<NativeTouchEvent>(undefined);

  const find = ({ pageX, pageY }: NativeTouchEvent, { x, y }: Distance) => {
    const place = (distance: number, axis: 'x' | 'y') =>
      Math.floor((distance + gap[axis] / 2) / pitch[axis]);
    onKey(place(pageY - y, 'y'), place(pageX - x, 'x'));
  };

  const areaRef = use(KeypadAreaContext);
  const hearBeside = useEffectEvent(({ nativeEvent }: GestureResponderEvent) => {
    const { touches, changedTouches } = nativeEvent;
    if (touches.length < 2 || nativeEvent === heardByKey.current) return;
    pad.current?.measure((_x, _y, _width, _height, x, y) => {
      for (const touch of changedTouches) find(touch, { x, y });
    });
  });
  useEffect(() => {
    if (!areaRef || Platform.OS !== 'android') return;
    areaRef.current = (event) => hearBeside(event);
    return () => void (areaRef.current = undefined);
  }, [areaRef]);

  return (row: number, column: number, { nativeEvent }: GestureResponderEvent) => {
    heardByKey.current = nativeEvent;
    for (const touch of ownTouches(nativeEvent)) {
      if (nativeEvent.touches.length === 1 || !corner.current) {
        const x = touch.pageX - touch.locationX - column * pitch.x;
        corner.current = { x, y: touch.pageY - touch.locationY - row * pitch.y };
      }
      find(touch, corner.current);
    }
  };
}
