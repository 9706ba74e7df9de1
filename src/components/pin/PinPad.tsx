import { type ComponentRef, useRef } from 'react';
import { type ScaledSize, StyleSheet, View, useWindowDimensions } from 'react-native';
import { useIgnoreFirstKeypadTouches } from '@/platform/input/useIgnoreFirstTouches';
import { useTypedKeys } from '@/platform/input/typedKeys';
import { spacing } from '@/theme/tokens';
import { PinKey } from './PinKey';
import { useKeypadTouches } from './useKeypadTouches';

interface PinPadProps {
  onDigit: (digit: string) => void;
  onBackspace: () => void;
  /** Adds a key for biometric authentication. */
  onBiometrics?: () => void;
  disabled?: boolean;
}

const KEYS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['Use Biometric', '0', 'Delete'],
];
const icons = { 'Use Biometric': 'finger-print', Delete: 'backspace-outline' } as const;

const MAX_KEY_SIZE = 76;
const GAP = spacing.md;

const keySize = ({ width, height }: ScaledSize) =>
  Math.round(Math.min(MAX_KEY_SIZE, height * 0.095, width * 0.2));

export const keypadHeight = (window: ScaledSize): number =>
  KEYS.length * (keySize(window) + GAP) - GAP;

/** The keypad for PINs. In a browser the keyboard also works. */
export function PinPad({ onDigit, onBackspace, onBiometrics, disabled = false }: PinPadProps) {
  const size = keySize(useWindowDimensions());
  const gap = { x: size * 0.6, y: GAP };
  const pad = useRef<ComponentRef<typeof View>>(null);

  const enter = (key: string | undefined): boolean => {
    if (disabled || !key) return false;
    if (/^[0-9]$/.test(key)) onDigit(key);
    else if (key === 'Delete' || key === 'Backspace') onBackspace();
    else if (key === 'Use Biometric') onBiometrics?.();
    else return false;
    return true;
  };
  const onKeyTouch = useKeypadTouches(
    pad,
    { x: size + gap.x, y: size + gap.y },
    gap,
    (row, column) => enter(KEYS[row]?.[column]),
  );

  useIgnoreFirstKeypadTouches();
  useTypedKeys(pad, enter);

  return (
    // The key under a finger is computed from the left
    <View ref={pad} style={{ gap: gap.y, direction: 'ltr' }}>
      {KEYS.map((keys, row) => (
        <View key={keys[0]} style={[styles.row, { columnGap: gap.x }]}>
          {keys.map((key, column) =>
            key === 'Use Biometric' && !onBiometrics ? (
              <View key={key} style={{ width: size }} />
            ) : (
              <PinKey
                key={key}
                label={key}
                icon={icons[key as keyof typeof icons]}
                size={size}
                disabled={disabled}
                onTouch={(event) => onKeyTouch(row, column, event)}
                onPress={() => enter(key)}
              />
            ),
          )}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
