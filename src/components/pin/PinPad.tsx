import { type ComponentRef, useRef } from 'react';
import { StyleSheet, View, useWindowDimensions } from 'react-native';
import { useKeypadMoment } from '@/platform/input/useFirstMoment';
import { useTypedKeys } from '@/platform/input/typedKeys';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { PinKey } from './PinKey';

interface PinPadProps {
  onDigit: (digit: string) => void;
  onBackspace: () => void;
  /** Gives the keypad a key that asks for a finger or face instead. */
  onBiometrics?: () => void;
  disabled?: boolean;
}

const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
] as const;

const LARGEST_KEY = 76;

/** The keypad of every PIN entry. In a browser the keyboard's digits and Backspace work too. */
export function PinPad({ onDigit, onBackspace, onBiometrics, disabled = false }: PinPadProps) {
  const styles = useThemedStyles(createStyles);
  const size = Math.min(LARGEST_KEY, Math.round(useWindowDimensions().height * 0.095));
  const pad = useRef<ComponentRef<typeof View>>(null);

  useKeypadMoment();
  useTypedKeys(pad, (key) => {
    if (disabled) return false;
    if (/^[0-9]$/.test(key)) onDigit(key);
    else if (key === 'Backspace') onBackspace();
    else return false;
    return true;
  });

  const digitKey = (digit: string) => (
    <PinKey
      key={digit}
      label={digit}
      size={size}
      disabled={disabled}
      onEnter={() => onDigit(digit)}
    />
  );

  return (
    <View ref={pad} style={styles.pad}>
      {ROWS.map((row) => (
        <View key={row[0]} style={styles.row}>
          {row.map(digitKey)}
        </View>
      ))}
      <View style={styles.row}>
        {onBiometrics ? (
          <PinKey
            label="Use Biometric"
            icon="finger-print"
            size={size}
            disabled={disabled}
            onEnter={onBiometrics}
          />
        ) : (
          <View style={{ width: size }} />
        )}
        {digitKey('0')}
        <PinKey
          label="Delete"
          icon="backspace-outline"
          size={size}
          disabled={disabled}
          onEnter={onBackspace}
        />
      </View>
    </View>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    pad: { width: '100%', maxWidth: 320, gap: spacing.md },
    row: { flexDirection: 'row', justifyContent: 'space-between' },
  });
