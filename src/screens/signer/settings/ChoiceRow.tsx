/*
 * Draws one option as a card with an icon, a title and a text, and marks the current one by colour
 * and a check mark. The row keeps no state: its parent decides which option is current and acts on
 * the press.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface ChoiceRowProps {
  icon: IconName;
  title: string;
  text: string;
  /** Stands out, with a check mark. */
  isCurrent?: boolean;
  onPress?: () => void;
}

export function ChoiceRow({ icon, title, text, isCurrent = false, onPress }: ChoiceRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textSecondary } = useThemeColors();
  // Colour and check mark say nothing to a screen reader, so the label carries the state: a
  // current row titled `Vault` is read as `Vault, current`. The longer `text` is not part of that
  // label.
  return (
    <GlassCard
      borderColor={isCurrent ? primary : undefined}
      onPress={onPress}
      accessibilityLabel={isCurrent ? `${title}, current` : title}
    >
      <View style={styles.row}>
        <Icon name={icon} size={24} color={isCurrent ? primary : textSecondary} />
        <View style={styles.texts}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.text}>{text}</Text>
        </View>
        {isCurrent && <Icon name="checkmark-circle" size={24} color={primary} />}
      </View>
    </GlassCard>
  );
}

/**
 * `flex: 1` gives the texts the width left between the icons, so long ones wrap and the check mark
 * stays at the right edge.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
