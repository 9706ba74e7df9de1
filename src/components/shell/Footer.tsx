import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { ButtonRow, type ButtonRowProps } from '@/components/ui/buttons/ButtonRow';
import { useBottomPadding } from './useBottomPadding';

/** For buttons below a scrolling page, which must have `fullWidth`. */
export function Footer({ notice, ...buttons }: ButtonRowProps & { notice?: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.footer, { paddingBottom: useBottomPadding() }]}>
      {notice}
      <ButtonRow {...buttons} />
    </View>
  );
}

const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    footer: {
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      paddingTop: spacing.sm,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
  });
