/*
 * Gives gallery sections their common layout: a titled block that stacks its children, and a row
 * that puts them side by side and wraps them when the width runs out. Spacing and colours come
 * from the current theme.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useTheme } from '@/theme/useTheme';

export function Section({ title, children }: { title: string; children: ReactNode }) {
  const { theme } = useTheme();
  const { spacing, typography, colors } = theme;
  return (
    <View style={{ padding: spacing.md, gap: spacing.md }}>
      <Text accessibilityRole="header" style={[typography.heading3, { color: colors.text }]}>
        {title}
      </Text>
      {children}
    </View>
  );
}

export function Row({ children }: { children: ReactNode }) {
  const { theme } = useTheme();
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: theme.spacing.sm,
      }}
    >
      {children}
    </View>
  );
}
