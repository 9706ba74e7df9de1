import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { useTheme } from '@/theme/useTheme';

export function AppTitle({ appId, subtitle }: { appId: number; subtitle?: string }) {
  const { colors, spacing, typography } = useTheme().theme;
  return (
    <View style={[styles.row, { gap: spacing.sm }]}>
      <Icon name="cube-outline" size={28} color={colors.primary} />
      <View style={styles.texts}>
        <Text style={[typography.heading3, { color: colors.text }]}>{`App #${appId}`}</Text>
        {subtitle && (
          <Text style={[typography.bodySmall, { color: colors.textSecondary }]}>{subtitle}</Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1 },
});
