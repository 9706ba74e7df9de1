import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { AUTO_LOCK_OPTIONS, type AutoLockOption } from './useAutoLock';

interface AutoLockOptionsProps {
  selected: AutoLockOption['value'];
  onSelect: (option: AutoLockOption) => void;
}

export function AutoLockOptions({ selected, onSelect }: AutoLockOptionsProps) {
  const { colors } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel="Auto-Lock Timeout">
      {AUTO_LOCK_OPTIONS.map((option) => {
        const isSelected = option.value === selected;
        return (
          <Pressable
            key={option.value}
            accessibilityRole="radio"
            accessibilityState={{ checked: isSelected }}
            accessibilityLabel={`${option.label}. ${option.description}`}
            onPress={() => onSelect(option)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <View style={styles.texts}>
              <Text style={styles.label}>{option.label}</Text>
              <Text style={styles.description}>{option.description}</Text>
            </View>
            <Icon
              name={isSelected ? 'radio-button-on' : 'radio-button-off'}
              size={22}
              color={isSelected ? colors.primary : colors.textMuted}
            />
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      paddingVertical: spacing.sm,
      minHeight: 56,
      borderRadius: borderRadius.sm,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    label: { ...typography.body, color: colors.text },
    description: { ...typography.bodySmall, color: colors.textSecondary },
  });
