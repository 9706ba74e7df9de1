import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import { DeviceDiscovery } from './DeviceDiscovery';
import { type LedgerConnectionEvents, useLedgerConnection } from './useLedgerConnection';

interface LedgerConnectionProps extends LedgerConnectionEvents {
  onClose: () => void;
  /** Selected when the sheet opens. */
  initialDeviceId?: string;
  title?: string;
  description?: string;
}

const snapPoints = ['85%'];

/** The height of a screen from which the largest texts leave the list enough room. */
const ROOM_FOR_LIST = 740;

/** A sheet to select and connect a Ledger. It never closes itself. */
export function LedgerConnectionModal({
  visible,
  ...props
}: LedgerConnectionProps & { visible: boolean }) {
  return (
    <Sheet
      isVisible={visible}
      onClose={props.onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
    >
      <LedgerConnection {...props} />
    </Sheet>
  );
}

function LedgerConnection({
  onClose,
  initialDeviceId,
  title = 'Connect Ledger Device',
  description = 'Select your Ledger device to pair with Zun Wallet. Make sure the device is unlocked and the Algorand app is open.',
  ...events
}: LedgerConnectionProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const isLow = useIsLowScreen(ROOM_FOR_LIST);
  const connection = useLedgerConnection(events, initialDeviceId);
  const { selected, isConnecting, message, error } = connection;
  return (
    <>
      <SheetHeader title={title} onClose={onClose} />
      <Text
        maxFontSizeMultiplier={isLow ? MAX_FONT_SCALE : MAX_LABEL_SCALE}
        style={styles.description}
      >
        {description}
      </Text>
      <DeviceDiscovery
        selectedDeviceId={selected?.id}
        onSelectDevice={connection.select}
        onError={connection.setError}
      />
      <View style={[styles.footer, { paddingBottom: bottom + styles.footer.gap }]}>
        {error !== '' && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.error}>
            {error}
          </Text>
        )}
        {message !== '' && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.message}>
            {message}
          </Text>
        )}
        {selected?.connected ? (
          <GlassButton variant="secondary" label="Disconnect" onPress={connection.disconnect} />
        ) : (
          <GlassButton
            label="Connect"
            loading={isConnecting}
            disabled={!selected}
            onPress={() => {
              if (selected) void connection.connect(selected);
            }}
          />
        )}
      </View>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    description: {
      ...typography.bodySmall,
      paddingHorizontal: spacing.md,
      color: colors.textSecondary,
    },
    footer: { gap: spacing.md, padding: spacing.md },
    message: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    error: { ...typography.bodySmall, textAlign: 'center', color: colors.error },
  });
