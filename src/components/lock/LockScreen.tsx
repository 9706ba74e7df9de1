import { ScrollView, StyleSheet, Text, View, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFontScale } from '@/components/hooks/useFontScale';
import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { KeypadArea } from '@/components/pin/KeypadArea';
import { PinDots } from '@/components/pin/PinDots';
import { keypadHeight, PinPad } from '@/components/pin/PinPad';
import { confirmReset } from './confirmReset';
import { useLockScreen } from './useLockScreen';

/** The height of the heading, the keypad, and half of the texts that can appear below it. */
const CONTENT_HEIGHT = 700;
/** The heights above the keypad if it has a button there: of the heading's texts, and of everything else. */
const ABOVE_KEYPAD = { texts: 52, rest: 192 };

export function LockScreen() {
  const { colors, spacing } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const { height } = window;
  const { entry, offersReset } = useLockScreen();
  const { isLockedOut, promptBiometrics } = entry;
  const paddingTop = insets.top + Math.max(height * 0.08, (height - CONTENT_HEIGHT) / 2);
  const room = height - paddingTop - keypadHeight(window) - insets.bottom;
  const textHeight = ABOVE_KEYPAD.texts * useFontScale(MAX_FONT_SCALE);
  // Otherwise it is a key: on a low screen, the last keys would lie below the system's buttons
  const hasButton = room >= ABOVE_KEYPAD.rest + textHeight;

  return (
    <KeypadArea style={styles.screen}>
      <ScrollView
        contentContainerStyle={[
          styles.content,
          // Not centred, so that the keypad doesn't move when texts appear below it
          { paddingTop, paddingBottom: insets.bottom + spacing.lg },
        ]}
      >
        <View style={styles.heading}>
          <Icon name="lock-closed" size={40} color={colors.primary} />
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            style={styles.title}
          >
            Wallet Locked
          </Text>
          <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.text}>
            Enter your PIN to unlock
          </Text>
        </View>
        <PinDots filled={entry.length} />
        {hasButton && promptBiometrics && !isLockedOut && (
          <GlassButton
            variant="secondary"
            icon="finger-print"
            label="Use Biometric"
            onPress={promptBiometrics}
          />
        )}
        <PinPad
          onDigit={entry.enterDigit}
          onBackspace={entry.eraseDigit}
          onBiometrics={hasButton ? undefined : promptBiometrics}
          disabled={isLockedOut}
        />
        {isLockedOut && (
          <LiveText style={[styles.text, styles.warning]}>
            Wallet temporarily locked due to too many failed attempts
          </LiveText>
        )}
        {offersReset && (
          <View style={styles.reset}>
            <Text style={styles.text}>
              Forgot your PIN? You can reset the application, but this will delete all data.
            </Text>
            <Text style={styles.text}>
              You only get your money back with a backup file and its password, or with the recovery
              phrase or Ledger of each account.
            </Text>
            <GlassButton variant="ghost" label="Reset Application" onPress={confirmReset} />
          </View>
        )}
      </ScrollView>
    </KeypadArea>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: colors.background },
    content: {
      alignItems: 'center',
      gap: spacing.lg,
      paddingHorizontal: spacing.lg,
    },
    heading: { alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading2, color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary, textAlign: 'center' },
    warning: { color: colors.error },
    reset: { alignItems: 'center', gap: spacing.sm },
  });
