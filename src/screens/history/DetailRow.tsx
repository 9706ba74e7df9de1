import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface DetailRowProps {
  label: string;
  value: string;
  /** Makes the row a button that copies. */
  onCopy?: () => void;
}

export function DetailRow({ label, value, onCopy }: DetailRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const content = (
    <>
      <Text style={styles.label}>{label}</Text>
      <Text style={[styles.value, onCopy && { color: primary }]}>{value}</Text>
    </>
  );
  if (!onCopy) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Copy ${label}`}
      hitSlop={12}
      onPress={onCopy}
      style={styles.row}
    >
      {content}
      <Icon name="copy-outline" size={16} color={primary} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginTop: spacing.md },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.bodySmall, flex: 1, textAlign: 'right', color: colors.text },
  });
