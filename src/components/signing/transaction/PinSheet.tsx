/*
 * Provides the two halves of a PIN sheet: the heading with the signing account, and the dots,
 * notice and keypad below it. They share no state. The caller owns the PIN entry and hands it to
 * the lower half, which passes key presses to it and shows its result. Notices about wrong PINs
 * are worked out here from the entry, while other failures come in as text.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { NamedAccount } from '@/components/accounts/NamedAccount';
import { LiveText } from '@/components/ui/content/LiveText';
import type { AccountRecord } from '@/services/model/types';
import { MAX_PIN_ATTEMPTS } from '@/services/keyStore/pin/PinAttempts';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { CardBadge } from '@/components/signing/card/CardBadge';
import { PinDots } from '@/components/pin/PinDots';
import { PinPad } from '@/components/pin/PinPad';
import type { PinEntry } from '@/components/pin/usePinEntry';

interface PinSheetProps {
  message: string;
  /** The account that signs. */
  account?: AccountRecord;
  /**
   * Called by the "Cancel" button in the header, which this half never disables, not even while a
   * PIN is checked.
   */
  onCancel: () => void;
}

/** The title and the message above the keypad. */
export function PinSheet({ message, account, onCancel }: PinSheetProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <>
      <View style={styles.header}>
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={onCancel}
          style={({ pressed }) => [styles.side, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.cancel}>
            Cancel
          </Text>
        </Pressable>
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={styles.title}
        >
          Authenticate
        </Text>
        <View style={[styles.side, styles.space]} />
      </View>
      <CardBadge icon="lock-closed" />
      {account && <NamedAccount account={account} />}
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.message}>
        {message}
      </Text>
    </>
  );
}

interface PinSheetKeysProps {
  /**
   * Must be the live entry, as the dots, the spinner and the lock of the keypad are all read from
   * it on each render.
   */
  entry: PinEntry;
  /** Why the last attempt failed, if not because of a wrong PIN. */
  problem: string | null;
}

export function PinSheetKeys({ entry, problem }: PinSheetKeysProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  // A lockout or a wrong PIN hides `problem`, which shows only if there is nothing to say about
  // the PIN itself. The notice is also held back while a PIN is checked, when the spinner takes
  // its place.
  const notice = describeWrongPins(entry) ?? problem;

  return (
    <>
      <PinDots filled={entry.length} />
      {/* Always rendered, so that the keypad doesn't move */}
      <View style={styles.status}>
        {entry.isChecking && <ActivityIndicator size="small" color={primary} />}
        {!entry.isChecking && notice && (
          <LiveText numberOfLines={4} style={styles.problem}>
            {notice}
          </LiveText>
        )}
      </View>
      <PinPad
        onDigit={entry.enterDigit}
        onBackspace={entry.eraseDigit}
        onBiometrics={entry.promptBiometrics}
        disabled={entry.isLockedOut}
      />
    </>
  );
}

/**
 * The lockout is tested first, since the number of attempts left is of no use while the keypad is
 * disabled.
 */
function describeWrongPins({ isLockedOut, wasWrong, wrongPins }: PinEntry): string | null {
  if (isLockedOut) return 'Too many attempts. Try again in 30 seconds.';
  // With a maximum of 5 and 2 wrong PINs, the notice says that 3 attempts remain.
  const remaining = MAX_PIN_ATTEMPTS - wrongPins;
  // The count alone isn't enough: with 2 wrong PINs but `wasWrong` false, the result is null and
  // another problem can be shown.
  return wasWrong && wrongPins > 0 ? `Incorrect PIN. ${remaining} attempts remaining.` : null;
}

/**
 * `side` gives "Cancel" and the empty view opposite the same width of 72, which keeps the title in
 * the centre. If large fonts make the row too tight, `space` lets only the empty view shrink, so
 * "Cancel" keeps its width.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    header: { width: '100%', flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    side: { width: 72 },
    space: { flexShrink: 1 },
    pressed: { opacity: 0.5 },
    cancel: { ...typography.body, color: colors.primary },
    title: {
      ...typography.body,
      flexGrow: 1,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.text,
    },
    // At full width, because an address is one long word that wraps only at the edge
    message: {
      ...typography.bodySmall,
      alignSelf: 'stretch',
      textAlign: 'center',
      color: colors.textSecondary,
    },
    status: { minHeight: typography.bodySmall.lineHeight, justifyContent: 'center' },
    problem: { ...typography.bodySmall, textAlign: 'center', color: colors.error },
  });
