/*
 * Shows a quoted text cut to six lines if it counts as long, with a button that toggles between
 * the cut and the full form. Whether it is long is estimated from the string alone, without
 * measuring the layout.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

const MAX_LINES = 6;
/** More characters than fit on that many lines of the widest phone. */
const MAX_LENGTH = 300;

/** Truncates a long text, with a button to show all of it. */
export function LongText({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  // Kept across changes of the text: a new text in the same instance starts out open if the last
  // one was.
  const [isOpen, setIsOpen] = useState(false);
  // Either test is enough: seven one-letter lines are long by their line count, and 301 characters
  // without a break by their length. Exactly 300 characters on six lines are not, so they appear
  // whole and without a button.
  const isLong = text.length > MAX_LENGTH || text.split('\n').length > MAX_LINES;
  return (
    <View style={styles.content}>
      <Quotation numberOfLines={isLong && !isOpen ? MAX_LINES : undefined} style={styles.text}>
        {text}
      </Quotation>
      {isLong && (
        <Pressable
          accessibilityRole="button"
          accessibilityState={{ expanded: isOpen }}
          hitSlop={12}
          onPress={() => setIsOpen(!isOpen)}
        >
          <Text style={styles.more}>{isOpen ? 'Show less' : 'Show more'}</Text>
        </Pressable>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm, marginTop: spacing.sm },
    text: { ...typography.body, color: colors.textSecondary },
    more: {
      ...typography.bodySmall,
      fontWeight: '600',
      color: colors.primary,
    },
  });
