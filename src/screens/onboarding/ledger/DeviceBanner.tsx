/*
 * Shows a pressable card with the Ledger's name and state, or a notice that there is none. The
 * same text is the visible line and, after the title, the accessibility label, so the two can't
 * drift apart. Colour repeats the state: the border is primary without a device, and the icon
 * takes the success colour once one is connected.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface DeviceBannerProps {
  /**
   * Null means that no device is chosen. A device given here may still be unconnected.
   */
  device: LedgerDeviceInfo | null;
  onPress: () => void;
}

/** The Ledger to import from. A press on it lets the user connect one. */
export function DeviceBanner({ device, onPress }: DeviceBannerProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, success } = useThemeColors();
  const state = device?.connected ? 'Connected' : 'Ready to connect';
  // `||` also replaces an empty name: a connected device named '' reads 'Ledger Device ·
  // Connected'.
  const text = device ? `${device.name || 'Ledger Device'} · ${state}` : 'No device connected';
  return (
    <GlassCard
      accessibilityLabel={`Ledger Device, ${text}`}
      borderColor={device ? undefined : primary}
      onPress={onPress}
    >
      <View style={styles.row}>
        <Icon name="hardware-chip" size={24} color={device?.connected ? success : primary} />
        <View style={styles.texts}>
          <Text style={styles.title}>Ledger Device</Text>
          <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
            {text}
          </Text>
        </View>
        <Icon name="swap-horizontal" size={20} color={primary} />
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
