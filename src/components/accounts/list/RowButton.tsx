import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface RowButtonProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  destructive?: boolean;
  isBusy?: boolean;
}

const size = 36;
const iconSize = 18;
/** The space between the icon and the edge of the button. */
export const rowButtonInset = (size - iconSize) / 2;

export function RowButton(props: RowButtonProps) {
  const { icon, label, onPress, destructive = false, isBusy = false } = props;
  const { error, textSecondary } = useThemeColors();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={{ left: 4, right: 4, bottom: 8 }} // not above, where the balance is
      accessibilityState={{ busy: isBusy }}
      disabled={isBusy}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      {isBusy ? (
        <ActivityIndicator aria-hidden size="small" color={textSecondary} />
      ) : (
        <Icon name={icon} size={iconSize} color={destructive ? error : textSecondary} />
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    button: {
      width: size,
      height: size,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
    },
    pressed: { backgroundColor: colors.surfacePressed },
  });
