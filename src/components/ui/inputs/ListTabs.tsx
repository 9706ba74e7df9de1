import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface ListTabsProps<Id> {
  tabs: readonly { id: Id; label: string; icon?: IconName }[];
  selected: Id;
  onSelect: (id: Id) => void;
}

/** Switches between the lists of a screen. */
export function ListTabs<Id extends string>({ tabs, selected, onSelect }: ListTabsProps<Id>) {
  const styles = useThemedStyles(createStyles);
  const { primary, textSecondary } = useThemeColors();
  const hasIcons = useScaledWidth() >= NARROW;
  return (
    <GlassCard padding="none" noHighlight style={styles.card}>
      <View accessibilityRole="tablist" style={styles.tabs}>
        {tabs.map(({ id, label, icon }) => {
          const isSelected = id === selected;
          return (
            <Pressable
              key={id}
              accessibilityRole="tab"
              aria-selected={isSelected}
              onPress={() => onSelect(id)}
              style={[styles.tab, isSelected && styles.selected]}
            >
              {icon && hasIcons && (
                <Icon name={icon} size={18} color={isSelected ? primary : textSecondary} />
              )}
              <Text
                numberOfLines={2}
                maxFontSizeMultiplier={MAX_LABEL_SCALE}
                style={[styles.label, isSelected && styles.selectedLabel]}
              >
                {label}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: { margin: spacing.md },
    tabs: { flexDirection: 'row', padding: spacing.xs },
    tab: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      minHeight: 44,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.md,
    },
    selected: { backgroundColor: withAlpha(colors.primary, 0.12) },
    label: {
      ...typography.bodySmall,
      flexShrink: 1,
      textAlign: 'center',
      color: colors.textSecondary,
    },
    selectedLabel: { fontWeight: '700', color: colors.primary },
  });
