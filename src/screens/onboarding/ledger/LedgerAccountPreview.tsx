/*
 * Shows the details of the account chosen in the list, or a hint while none is chosen. It keeps no
 * state: a typed name goes up through `onAccountLabelChange` and comes back as `accountLabel`, and
 * verifying is left to the caller, which reports its progress in `isVerifying`. An account already
 * in the wallet keeps its details and the verify button but has no name field.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { DetectedLedgerAccount } from '@/services/model/types';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { CopyBox } from '@/components/ui/content/CopyBox';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { NothingChosen } from '@/screens/onboarding/preview/NothingChosen';
import { PreviewTitle } from '@/screens/onboarding/preview/PreviewTitle';

interface LedgerAccountPreviewProps {
  account?: DetectedLedgerAccount;
  /**
   * Null leaves out just the device section. The verify button stays, so `onVerifyAddress` must
   * expect calls without a device.
   */
  device: LedgerDeviceInfo | null;
  onVerifyAddress: (account: DetectedLedgerAccount) => void;
  isVerifying: boolean;
  /**
   * While this is empty, the field shows its placeholder, for example 'Ledger Account 3' for
   * derivation index 3.
   */
  accountLabel: string;
  onAccountLabelChange: (text: string) => void;
}

/** The details of one account, which the user can name here and verify on the device. */
export function LedgerAccountPreview({
  account,
  device,
  onVerifyAddress,
  isVerifying,
  accountLabel,
  onAccountLabelChange,
}: LedgerAccountPreviewProps) {
  const styles = useThemedStyles(createStyles);
  // This return must stay below the hook: React needs the same hooks in the same order on each
  // render, with or without an account.
  if (!account) {
    return (
      <NothingChosen icon="hardware-chip-outline" title="Select an account to preview">
        Scan your Ledger device and choose one or more accounts to import. Account details and
        verification options will appear here.
      </NothingChosen>
    );
  }
  // `existsInWallet` controls both the name field and the status, so an account marked 'Already
  // imported' can't be named here. The address box is silent: copyAddress.test.tsx expects no
  // alert from it, even when the clipboard fails.
  const { derivationIndex, derivationPath, address, existsInWallet } = account;
  return (
    <GlassCard>
      <View style={styles.content}>
        <PreviewTitle icon="hardware-chip-outline">Selected Account</PreviewTitle>
        {!existsInWallet && (
          <GlassInput
            label="Account Name (optional)"
            placeholder={`Ledger Account ${derivationIndex}`}
            autoCapitalize="words"
            autoCorrect={false}
            returnKeyType="done"
            value={accountLabel}
            onChangeText={onAccountLabelChange}
          />
        )}
        <CopyBox label="Address" address={address} isSilent />
        <DetailRow label="Derivation Index" value={`#${derivationIndex}`} />
        <DetailRow label="Derivation Path" value={derivationPath} />
        <DetailRow
          label="Status"
          value={existsInWallet ? 'Already imported' : 'Ready to import'}
          variant={existsInWallet ? 'muted' : 'primary'}
        />
        {device && <Device device={device} />}
        <GlassButton
          variant="secondary"
          icon="shield-checkmark-outline"
          label="Verify on Device"
          loading={isVerifying}
          fullWidth
          onPress={() => onVerifyAddress(account)}
        />
      </View>
    </GlassCard>
  );
}

/**
 * An empty name becomes 'Ledger Device', as in the banner. A type other than 'ble' reads as USB,
 * so type 'ble' with id 'A1' gives 'Bluetooth · A1'.
 */
function Device({ device: { id, name, type } }: { device: LedgerDeviceInfo }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.device}>
      <Text style={styles.deviceLabel}>Device</Text>
      <Text style={styles.deviceName}>{name || 'Ledger Device'}</Text>
      <Text numberOfLines={1} style={styles.deviceId}>
        {type === 'ble' ? 'Bluetooth' : 'USB'} · {id}
      </Text>
    </View>
  );
}

/**
 * The dividing line is the top border of the device section itself, so it disappears together with
 * the section.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md },
    device: {
      paddingTop: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    deviceLabel: { ...typography.caption, textTransform: 'uppercase', color: colors.textMuted },
    deviceName: { ...typography.body, fontWeight: '600', color: colors.text },
    deviceId: { ...typography.bodySmall, color: colors.textSecondary },
  });
