import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import type { LedgerDeviceInfo } from '@/services/ledger/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AppSettingsButton } from '@/components/ui/buttons/AppSettingsButton';
import { Note } from '@/components/ui/content/Note';
import { androidPermissionHint } from './bluetoothRefusal';
import { DeviceItem } from './DeviceItem';
import { useDeviceDiscovery } from './useDeviceDiscovery';
import { useLedgerDevices } from './useLedgerDevices';

interface DeviceDiscoveryProps {
  selectedDeviceId?: string;
  onSelectDevice: (device: LedgerDeviceInfo) => void;
  onError: (text: string) => void;
}

/** A list of all known Ledger devices. It searches for more while it is mounted. */
export function DeviceDiscovery({
  selectedDeviceId,
  onSelectDevice,
  onError,
}: DeviceDiscoveryProps) {
  const styles = useThemedStyles(createStyles);
  const devices = useLedgerDevices();
  const { isSearching, isBluetoothRefused, refresh } = useDeviceDiscovery(onError);
  const hint = androidPermissionHint();
  return (
    <>
      <BottomSheetFlatList
        data={devices}
        keyExtractor={({ id }: LedgerDeviceInfo) => id}
        refreshing={isSearching && devices.length > 0}
        onRefresh={refresh}
        style={styles.list}
        contentContainerStyle={styles.content}
        ListHeaderComponent={
          isBluetoothRefused ? (
            <View style={styles.banner}>
              <Note icon="bluetooth" color="warning">
                Bluetooth permissions are required to discover Ledger devices. Please enable
                Bluetooth for Zun Wallet in your device settings.
              </Note>
              {hint && <Text style={styles.text}>{hint}</Text>}
            </View>
          ) : undefined
        }
        ListEmptyComponent={
          isSearching ? <Searching /> : <NoDevices isBluetoothRefused={isBluetoothRefused} />
        }
        renderItem={({ item }: { item: LedgerDeviceInfo }) => (
          <DeviceItem
            device={item}
            isSelected={item.id === selectedDeviceId}
            onPress={onSelectDevice}
          />
        )}
      />
      {/* Always in sight, however little of the list is */}
      {isBluetoothRefused && (
        <View style={styles.settings}>
          <AppSettingsButton />
        </View>
      )}
    </>
  );
}

function Searching() {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.empty}>
      <ActivityIndicator color={primary} />
      <Text style={styles.text}>Scanning for Ledger devices...</Text>
    </View>
  );
}

function NoDevices({ isBluetoothRefused }: { isBluetoothRefused: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.empty}>
      <Text style={styles.title}>No Ledger Devices Detected</Text>
      <Text style={styles.text}>
        {isBluetoothRefused
          ? 'Bluetooth permissions are required to discover Ledger devices. Please enable Bluetooth in your device settings.'
          : 'No Ledger devices found. Make sure your device is powered on and the Algorand app is open.'}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    banner: { gap: spacing.sm, paddingHorizontal: spacing.md },
    settings: { paddingHorizontal: spacing.md, paddingTop: spacing.sm },
    list: { flex: 1 },
    content: { flexGrow: 1, gap: spacing.sm, paddingVertical: spacing.sm },
    empty: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      padding: spacing.lg,
    },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
