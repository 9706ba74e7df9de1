import { type RouteProp, useRoute } from '@react-navigation/native';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { StaticQRCode } from '@/components/qr/StaticQRCode';
import { Screen } from '@/components/ui/layout/Screen';
import { SpendingWarnings } from '@/components/signing/review/SpendingWarnings';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { useActiveAccount } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountHeader } from '@/components/shell/AccountHeader';
import { Footer } from '@/components/shell/Footer';
import type { RouteParamList } from '@/navigation/routes';
import { BalanceCard } from './BalanceCard';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { shareAddress } from './shareAddress';

const copy = (address: string) => copyAddressToClipboard(address, 'Copied!');

/** Shows the address of the active account, also as a QR code. */
export function ReceiveScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'Receive'>>();
  const styles = useThemedStyles(createStyles);
  const address = useActiveAccount()?.address;
  const { nativeToken } = useCurrentNetworkConfig();
  return (
    <Screen>
      <AccountHeader title={`Receive ${params?.assetName || nativeToken}`} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.content}>
        <BalanceCard {...params} />
        {address ? (
          <>
            <AddressBlock address={address} />
            {/* Below the code: the warnings load later, and the code must not move while it is being scanned */}
            <SpendingWarnings address={address} />
          </>
        ) : (
          <PageNotice icon="wallet-outline" text="No account selected" />
        )}
      </ScrollView>
      {address && (
        <Footer>
          <GlassButton
            icon="copy-outline"
            label="Copy Address"
            onPress={() => copy(address)}
            fullWidth
          />
          <GlassButton
            variant="secondary"
            icon="share-outline"
            label="Share Address"
            onPress={() => shareAddress(address)}
            fullWidth
          />
        </Footer>
      )}
    </Screen>
  );
}

function AddressBlock({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <>
      <GlassCard borderGlow noHighlight padding="none">
        <StaticQRCode text={address} size={180} label="QR code of your address" />
      </GlassCard>
      <Text style={styles.caption}>Your Address</Text>
      <GlassCard
        style={styles.wide}
        onPress={() => copy(address)}
        accessibilityLabel={`Your address: ${address}. Tap to copy`}
      >
        <Text style={styles.address}>{address}</Text>
        <View style={styles.hint}>
          <Icon name="copy-outline" size={16} color={primary} />
          <Text style={styles.hintText}>Tap to copy</Text>
        </View>
      </GlassCard>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: {
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.md,
    },
    caption: { ...typography.bodySmall, color: colors.textSecondary },
    wide: { width: '100%' },
    address: {
      ...typography.mono,
      fontFamily: monospace,
      textAlign: 'center',
      color: colors.text,
    },
    hint: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.xs,
      marginTop: spacing.sm,
    },
    hintText: { ...typography.bodySmall, color: colors.primary },
  });
