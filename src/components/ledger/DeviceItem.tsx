import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { describeLastConnection, describePresence } from './deviceTexts';

interface DeviceItemProps {
  device: LedgerDeviceInfo;
  isSelected: boolean;
  onPress: (device: LedgerDeviceInfo) => void;
}

export function DeviceItem({ device, isSelected, onPress }: DeviceItemProps) {
  const styles = useThemedStyles(createStyles);
  const { id, name, type, lastConnected } = device;
  const presence = describePresence(device);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}, ${presence}`}
      accessibilityState={{ selected: isSelected }}
      onPress={() => onPress(device)}
      style={({ pressed }) => [
        styles.row,
        isSelected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name || 'Ledger Device'}
        </Text>
        <Text numberOfLines={1} style={styles.detail}>
          {type === 'ble' ? 'Bluetooth' : 'USB'} · {id}
        </Text>
        {lastConnected && (
          <Text style={styles.detail}>{describeLastConnection(lastConnected)}</Text>
        )}
      </View>
      <Text style={[styles.badge, styles[presence]]}>{presence}</Text>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      marginHorizontal: spacing.md,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.border,
    },
    selected: { borderColor: colors.primary, backgroundColor: withAlpha(colors.primary, 0.1) },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.caption, color: colors.textSecondary },
    badge: { ...typography.caption, fontWeight: '600' },
    Connected: { color: colors.success },
    Available: { color: colors.textSecondary },
    Remembered: { fontStyle: 'italic', color: colors.textMuted },
  });
