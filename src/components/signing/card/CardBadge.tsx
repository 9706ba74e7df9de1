import { StyleSheet, View } from 'react-native';

import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { KEYPAD_SHEET_HEIGHT } from './ModalCard';

/** The icon at the top of a dialog with a keypad. Small screens don't show it. */
export function CardBadge({ icon }: { icon: IconName }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  if (useIsLowScreen(KEYPAD_SHEET_HEIGHT)) return null;
  return (
    <View style={styles.badge}>
      <Icon name={icon} size={24} color={primary} />
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    badge: {
      padding: spacing.sm,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
  });
