import { Pressable, StyleSheet, Text, View } from 'react-native';

import { clipboard } from '@/platform/adapters';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface CopyBoxProps {
  label: string;
  address: string;
  /** Copy without a dialog. A failure is ignored. */
  isSilent?: boolean;
}

/** A full address, which is copied with a tap. */
export function CopyBox({ label, address, isSilent = false }: CopyBoxProps) {
  const copy = () =>
    isSilent
      ? clipboard.setString(address).catch(() => undefined)
      : copyAddressToClipboard(address);
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.container}>
      <Text style={styles.label}>{label}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}: ${address}`}
        accessibilityHint="Tap to copy"
        onPress={copy}
        style={({ pressed }) => [styles.box, pressed && styles.pressed]}
      >
        <Text style={styles.address}>{address}</Text>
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
