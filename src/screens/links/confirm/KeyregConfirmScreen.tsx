import { type RouteProp, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { Quotation } from '@/components/ui/content/Quotation';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { KeyregRouteParams } from '@/services/deeplink/types';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkDisplayName } from '@/services/network/networks';
import { previewRequest } from '@/services/transactions/create/previewRequest';
import type { SigningRequest } from '@/services/transactions/types';
import { useAccounts } from '@/stores/walletStore';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatNumber } from '@/utils/numbers/formatting';
import { ConfirmationPage } from './ConfirmationPage';
import { keyregParamsOf } from './requests';
import { EncodedRow, NotInWallet } from './rows';
import { useLinkFee } from './useLinkFee';

const online = {
  action: 'Go Online',
  icon: 'cloud-upload',
  color: 'success',
  description:
    'This will register your participation keys for consensus. Your account will begin participating in block production.',
  success: 'Your account is now registered for consensus participation.',
} as const;

const offline = {
  action: 'Go Offline',
  icon: 'cloud-offline',
  color: 'error',
  description:
    'This will remove your participation keys. Your account will stop participating in consensus.',
  success: 'Your account has been taken offline from consensus participation.',
} as const;

/** Confirms a key registration that a link requests, which brings an account online or takes it offline. */
export function KeyregConfirmScreen() {
  const { params: link } = useRoute<RouteProp<RouteParamList, 'KeyregConfirm'>>();
  const { address, networkId, note } = link;
  const styles = useThemedStyles(createStyles);
  const kind = link.isOnline ? online : offline;
  const color = useThemeColors()[kind.color];
  const account = useAccounts().find((own) => own.address === address);
  const keyregParams = keyregParamsOf(link);
  const request: SigningRequest | undefined = keyregParams &&
    account && {
      type: 'keyreg',
      account,
      networkId,
      keyregParams,
      summary: `${accountName(account)} ${link.isOnline ? 'online' : 'offline'} on ${getNetworkDisplayName(networkId)}`,
    };
  const fee = useLinkFee(link, request);

  function prepare(): SigningRequest | undefined {
    if (!request) showDialog('Invalid Keys', 'Failed to decode participation keys.');
    return request;
  }

  return (
    <ConfirmationPage
      title="Key Registration"
      action={kind.action}
      modal={{
        title: `Confirm ${kind.action}`,
        message: 'Authenticate to sign this key registration transaction',
      }}
      fee={fee}
      transactions={previewRequest({ keyregParams }, networkId, fee.cost)}
      prepare={account ? prepare : undefined}
      describeSuccess={() => kind.success}
      intro={
        <>
          <View style={styles.action}>
            <View
              style={[
                styles.badge,
                { borderColor: color, backgroundColor: withAlpha(color, 0.15) },
              ]}
            >
              <Icon name={kind.icon} size={22} color={color} />
              <Text style={styles.badgeText}>{kind.action}</Text>
            </View>
          </View>
          <GlassCard>
            <Text style={styles.description}>{kind.description}</Text>
          </GlassCard>
        </>
      }
    >
      <DetailCard capitals title="Account">
        <DetailRow label="Address" variant="code" value={formatAddress(address)} />
        <DetailRow label="Network" value={getNetworkDisplayName(networkId)} />
        {!account && <NotInWallet />}
      </DetailCard>
      {link.isOnline && <Participation {...link} />}
      <DetailCard capitals title="Transaction Details">
        <DetailRow label="Transaction Type" value="Key Registration" />
        <DetailRow label="Fee" value={fee.text} />
        {!!note && (
          <DetailRow label="Note" value={<Quotation numberOfLines={2}>{note}</Quotation>} />
        )}
      </DetailCard>
    </ConfirmationPage>
  );
}

function Participation({ votekey, selkey, sprfkey, votefst, votelst, votekd }: KeyregRouteParams) {
  const keys = { 'Vote Key': votekey, 'Selection Key': selkey, 'State Proof Key': sprfkey };
  return (
    <>
      <DetailCard capitals title="Participation Keys">
        {Object.entries(keys).map(
          ([label, key]) =>
            !!key && <EncodedRow key={label} label={label} text={key} endLength={12} />,
        )}
      </DetailCard>
      {votefst !== undefined && !!votelst && (
        <DetailCard capitals title="Validity Period">
          <DetailRow label="First Round" value={formatNumber(votefst)} />
          <DetailRow label="Last Round" value={formatNumber(votelst)} />
          {!!votekd && <DetailRow label="Key Dilution" value={formatNumber(votekd)} />}
        </DetailCard>
      )}
    </>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    action: { alignSelf: 'center', borderRadius: borderRadius.pill },
    badge: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.sm,
      borderRadius: borderRadius.pill,
      borderWidth: 1,
    },
    badgeText: { ...typography.body, fontWeight: '700', color: colors.text },
    description: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
