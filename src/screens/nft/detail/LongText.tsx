import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

const LINES = 6;
/** More than fits on that many lines of the widest phone. */
const LONG = 300;

/** A text of any length, which keeps what is below within reach until it is wanted as a whole. */
export function LongText({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  const [isOpen, setIsOpen] = useState(false);
  const isLong = text.length > LONG || text.split('\n').length > LINES;
  return (
    <>
      <Text numberOfLines={isLong && !isOpen ? LINES : undefined} style={styles.text}>
        {text}
      </Text>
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
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.body, marginTop: spacing.sm, color: colors.textSecondary },
    more: {
      ...typography.bodySmall,
      marginTop: spacing.sm,
      fontWeight: '600',
      color: colors.primary,
    },
  });
