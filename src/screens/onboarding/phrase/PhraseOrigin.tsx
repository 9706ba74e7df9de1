import { StyleSheet } from 'react-native';
import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface PhraseOriginProps {
  isPasted: boolean;
  /** The number of words, if it is that of other wallets. */
  foreignLength?: number;
}

/**
 * Tells what it means that a phrase comes from somebody or something else. It doesn't scroll, as a paste scrolls to the
 * last word, and it is small, as a field has to fit between it and the keyboard.
 */
export function PhraseOrigin({ isPasted, foreignLength }: PhraseOriginProps) {
  const styles = useThemedStyles(createStyles);
  if (!isPasted && !foreignLength) return null;
  return (
    <LiveText maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.text}>
      {foreignLength
        ? `Phrases of ${foreignLength} words only work on a Ledger or in another app.`
        : 'If somebody sent you this, they can take its money.'}
    </LiveText>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    text: {
      ...typography.bodySmall,
      paddingHorizontal: spacing.md,
      paddingBottom: spacing.sm,
      textAlign: 'center',
      color: colors.warning,
    },
  });
