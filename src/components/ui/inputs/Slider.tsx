import { useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';

import { useThemeColors } from '@/theme/useTheme';

export interface SliderProps {
  /** What is set, for screen readers. */
  label: string;
  /** From 0 to 1. */
  value: number;
  onChange: (value: number) => void;
}

const THUMB = 24;
const STEP = 0.1;
const within = (value: number) => Math.min(1, Math.max(0, value));

/** Sets a share by dragging or, with a screen reader, by swiping up and down. */
export function Slider({ label, value, onChange }: SliderProps) {
  const { primary, border } = useThemeColors();
  const [width, setWidth] = useState(THUMB + 1);

  const follow = ({ nativeEvent }: GestureResponderEvent) =>
    onChange(within((nativeEvent.locationX - THUMB / 2) / (width - THUMB)));

  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      accessibilityValue={{ min: 0, max: 100, now: Math.round(value * 100) }}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        onChange(within(value + (nativeEvent.actionName === 'increment' ? STEP : -STEP)))
      }
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={follow}
      onResponderMove={follow}
      style={styles.slider}
    >
      <View style={[styles.track, { backgroundColor: border }]}>
        <View
          style={[styles.track, { width: `${within(value) * 100}%`, backgroundColor: primary }]}
        />
      </View>
      <View
        style={[styles.thumb, { left: within(value) * (width - THUMB), backgroundColor: primary }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  slider: { height: 44, justifyContent: 'center' },
  // Where a finger is counts from the slider's edge, not from that of its parts
  track: { height: 4, borderRadius: 2, pointerEvents: 'none' },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    pointerEvents: 'none',
  },
});
