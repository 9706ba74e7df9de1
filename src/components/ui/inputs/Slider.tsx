/*
 * Draws a track with a thumb and turns touches, drags and screen reader actions into a number for
 * `onChange`. It keeps no value of its own: the thumb moves once the parent passes the new number
 * back as `value`. The only state is the measured width, which converts a touch to a value and the
 * value back to the thumb's position.
 */
import { useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';

import { useThemeColors } from '@/theme/useTheme';

export interface SliderProps {
  /** The name for screen readers. */
  label: string;
  /** From 0 to 1. */
  value: number;
  /**
   * Gets a number from 0 to 1, on the first touch and again on each move.
   */
  onChange: (value: number) => void;
}

const THUMB = 24;
const STEP = 0.1;
const clamp = (value: number) => Math.min(1, Math.max(0, value));

/** Selects a value by dragging or, with a screen reader, by swiping up and down. */
export function Slider({ label, value, onChange }: SliderProps) {
  const { primary, border } = useThemeColors();
  // Until `onLayout` reports the real width, `width - THUMB` is 1, so the division below never
  // starts with zero.
  const [width, setWidth] = useState(THUMB + 1);

  // The thumb's centre stays half a thumb from either end. At a width of 224, a touch at 62 gives
  // (62 - 12) / 200 = 0.25, and one at 5 is below zero and becomes 0.
  const selectTouched = ({ nativeEvent }: GestureResponderEvent) =>
    onChange(clamp((nativeEvent.locationX - THUMB / 2) / (width - THUMB)));

  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      accessibilityValue={{ min: 0, max: 100, now: Math.round(value * 100) }}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        onChange(clamp(value + (nativeEvent.actionName === 'increment' ? STEP : -STEP)))
      }
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={selectTouched}
      onResponderMove={selectTouched}
      style={styles.slider}
    >
      <View style={[styles.track, { backgroundColor: border }]}>
        <View
          style={[styles.track, { width: `${clamp(value) * 100}%`, backgroundColor: primary }]}
        />
      </View>
      <View
        style={[styles.thumb, { left: clamp(value) * (width - THUMB), backgroundColor: primary }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  slider: { height: 44, justifyContent: 'center' },
  // These ignore touches, so that `locationX` is always relative to the slider
  track: { height: 4, borderRadius: 2, pointerEvents: 'none' },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    pointerEvents: 'none',
  },
});
