import { ScrollView, StyleSheet, Text } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface UnreadablePageProps {
  title: string;
  text: string;
  onRetry: () => void;
}

/** Replaces everything that needs what can't be read now. */
export function UnreadablePage({ title, text, onRetry }: UnreadablePageProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <Text accessibilityRole="header" maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
        {title}
      </Text>
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
        {text}
      </Text>
      <GlassButton label="Try Again" onPress={onRetry} />
    </ScrollView>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: {
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.xl,
    },
    title: { ...typography.heading2, color: colors.text, textAlign: 'center' },
    text: { ...typography.body, color: colors.textSecondary, textAlign: 'center' },
  });
