import { StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { useTheme } from '@/theme/useTheme';

export function WalletUnreadable({ onRetry }: { onRetry: () => void }) {
  const { colors, spacing, typography } = useTheme().theme;
  return (
    <View style={[styles.centre, { padding: spacing.xl, gap: spacing.md }]}>
      <Text
        accessibilityRole="header"
        style={[typography.heading2 as object, styles.text, { color: colors.text }]}
      >
        Your wallet could not be read
      </Text>
      <Text style={[typography.body as object, styles.text, { color: colors.textSecondary }]}>
        Nothing has been changed or deleted. Try again; if it keeps happening, restart your phone.
      </Text>
      <GlassButton label="Try Again" onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
