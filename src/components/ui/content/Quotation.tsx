import { StyleSheet, Text, type TextProps, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { sanitizeParagraphs } from '@/utils/sanitizeText';

interface QuotationProps extends Pick<TextProps, 'numberOfLines' | 'selectable' | 'style'> {
  children: string;
}

/**
 * A text that somebody else has written, such as the note of a payment. The line beside it shows where it ends, whatever
 * it contains. Within a sentence, use `quoteText`.
 */
export function Quotation({ children, style, ...props }: QuotationProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.quotation}>
      <Text {...props} style={[styles.text, style]}>
        {`“${sanitizeParagraphs(children)}”`}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    quotation: {
      maxWidth: '100%',
      paddingLeft: spacing.sm,
      borderLeftWidth: 2,
      borderLeftColor: colors.textMuted,
    },
    text: { ...typography.bodySmall, color: colors.text },
  });
