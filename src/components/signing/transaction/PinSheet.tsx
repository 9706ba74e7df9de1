import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, Vibration, View } from 'react-native';

import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';
import { PinDots } from '@/components/pin/PinDots';
import { PinPad } from '@/components/pin/PinPad';
import { usePinEntry } from '@/components/pin/usePinEntry';

const VIBRATION_MS = 500;

export type PinSheetState = Pick<
  TransactionAuthState,
  'isLocked' | 'pinAttempts' | 'maxPinAttempts' | 'biometricAvailable' | 'ledgerError'
>;

interface PinSheetProps {
  state: PinSheetState;
  message: string;
  /** Whether the PIN was right. */
  onPin: (pin: string) => Promise<boolean>;
  onBiometrics: () => void;
  onCancel: () => void;
}

export function PinSheet({ state, message, onPin, onBiometrics, onCancel }: PinSheetProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const [isVerifying, setIsVerifying] = useState(false);
  const [wasWrong, setWasWrong] = useState(false); // here, and not on an earlier screen
  const isBusy = useRef(false); // two fast taps may come between two drawings

  const entry = usePinEntry(async (pin, clear) => {
    isBusy.current = true;
    setIsVerifying(true);
    try {
      if (await onPin(pin)) return;
      setWasWrong(true);
      Vibration.vibrate(VIBRATION_MS);
      clear();
    } catch (error) {
      console.error('PIN authentication error:', error);
      clear();
    } finally {
      isBusy.current = false;
      setIsVerifying(false);
    }
  });
  const unlessBusy = (work: () => void) => () => {
    if (!isBusy.current) work();
  };
  const problem = describeProblem(state, wasWrong);

  return (
    <>
      <View style={styles.header}>
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={onCancel}
          style={({ pressed }) => [styles.side, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.cancel}>
            Cancel
          </Text>
        </Pressable>
        <Text accessibilityRole="header" maxFontSizeMultiplier={1.3} style={styles.title}>
          Authenticate
        </Text>
        <View style={styles.side} />
      </View>
      <View style={styles.badge}>
        <Icon name="lock-closed" size={24} color={primary} />
      </View>
      <Text style={styles.message}>{message}</Text>
      <PinDots filled={entry.length} />
      {/* Always there, so that nothing moves under the fingers */}
      <View style={styles.status}>
        {isVerifying && <ActivityIndicator size="small" color={primary} />}
        {!isVerifying && problem && (
          <Text accessibilityLiveRegion="polite" numberOfLines={4} style={styles.problem}>
            {problem}
          </Text>
        )}
      </View>
      <PinPad
        onDigit={entry.enterDigit}
        onBackspace={unlessBusy(entry.eraseDigit)}
        onBiometrics={state.biometricAvailable ? unlessBusy(onBiometrics) : undefined}
        disabled={state.isLocked}
      />
    </>
  );
}

function describeProblem(state: PinSheetState, wasWrong: boolean): string | null {
  const { isLocked, pinAttempts, maxPinAttempts, ledgerError } = state;
  if (isLocked) return 'Too many attempts. Try again in 30 seconds.';
  if (wasWrong && pinAttempts > 0)
    return `Incorrect PIN. ${maxPinAttempts - pinAttempts} attempts remaining.`;
  return ledgerError;
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    header: { width: '100%', flexDirection: 'row', alignItems: 'center' },
    side: { width: 72 },
    pressed: { opacity: 0.5 },
    cancel: { ...typography.body, color: colors.primary },
    title: {
      ...typography.body,
      flex: 1,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.text,
    },
    badge: {
      padding: spacing.sm,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
    // As wide as there is room: an address is one long word, and breaks only there
    message: {
      ...typography.bodySmall,
      alignSelf: 'stretch',
      textAlign: 'center',
      color: colors.textSecondary,
    },
    status: { minHeight: typography.bodySmall.lineHeight, justifyContent: 'center' },
    problem: { ...typography.bodySmall, textAlign: 'center', color: colors.error },
  });
