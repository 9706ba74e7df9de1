import { Pressable, StyleSheet, Text, View } from 'react-native';

import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** A full address, which is copied with a tap. */
export function CopyBox({ label, address }: { label: string; address: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.container}>
      <Text style={styles.label}>{label}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}: ${address}`}
        accessibilityHint="Tap to copy"
        onPress={() => copyAddressToClipboard(address)}
        style={({ pressed }) => [styles.box, pressed && styles.pressed]}
      >
        <Text numberOfLines={3} style={styles.address}>
          {address}
        </Text>
        <Text style={styles.hint}>Tap to copy</Text>
      </Pressable>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    container: { gap: spacing.xs },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    box: {
      gap: spacing.xs,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.6 },
    address: { ...typography.mono, fontFamily: monospace, color: colors.text },
    hint: { ...typography.caption, color: colors.textSecondary },
  });
