import { Children, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { NamedAccount } from '@/components/accounts/NamedAccount';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { Quotation } from '@/components/ui/content/Quotation';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import type { AccountRecord } from '@/services/model/types';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { withAlpha } from '@/theme/colorMath';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { quoteUnlessName } from '@/utils/sanitizeText';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { SentAmount } from './SentAmount';
import { SentPicture } from './SentPicture';

export interface TransactionVerificationProps {
  fromAddress: string;
  /** The same account, to show its name. */
  fromAccount?: AccountRecord;
  /** The address whose key signs. Only shown if it isn't the sender. */
  signingAddress?: string;
  recipient: string;
  recipientLabel?: string;
  /** In whole units, as text. */
  amount: string;
  assetSymbol: string;
  assetId?: number;
  /** In base units of the native coin. */
  fee: number | bigint;
  /** In whole units of the native coin. */
  total?: string;
  note?: string;
  networkId: NetworkId;
  isZunTransaction?: boolean;
  isLedgerSigner?: boolean;
  /** Whether the Ledger is available. Colours its badge. */
  canSign: boolean;
  isNftTransfer?: boolean;
  nftToken?: { tokenId: string; imageUrl?: string; metadata?: { name?: string } };
  assetImageUrl?: string;
  networkName?: string;
  networkColor?: string;
  /** Warnings. Shown below the amount. */
  children?: ReactNode;
}

/** The details of a transfer that is about to be signed. */
export function TransactionVerification(props: TransactionVerificationProps) {
  const { fromAddress, fromAccount, signingAddress, recipient, recipientLabel, fee, total, note } =
    props;
  const { networkId, networkName, networkColor } = props;
  const { isNftTransfer = false, isZunTransaction = false, isLedgerSigner = false } = props;
  const warnings = Children.toArray(props.children);
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <GlassCard padding={useIsLowScreen() ? 'sm' : 'md'}>
      {networkName && networkColor && (
        <View style={styles.network}>
          <View style={[styles.dot, { backgroundColor: networkColor }]} />
          <Text
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.label}
          >{`Sending on ${networkName}`}</Text>
        </View>
      )}
      <Text
        accessibilityRole="header"
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={styles.heading}
      >
        Transaction Details
      </Text>
      <SentAsset {...props} />
      {warnings.length > 0 && <View style={styles.warnings}>{warnings}</View>}
      <View style={styles.rows}>
        <DetailRow
          label="From"
          value={fromAccount ? <NamedAccount account={fromAccount} /> : formatAddress(fromAddress)}
        />
        {signingAddress && signingAddress !== fromAddress && (
          <DetailRow
            label="Signing Address"
            badge={isLedgerSigner && <LedgerBadge {...props} />}
            value={formatAddress(signingAddress)}
          />
        )}
        <DetailRow label="To" variant="strong" value={recipientLabel || formatAddress(recipient)} />
        {/* Shown in full even if the recipient has a name: similar-looking addresses may differ only in the middle */}
        <Text selectable style={styles.address}>
          {recipient}
        </Text>
        <DetailRow label="Fee" value={formatCoinsWithSymbol(fee, networkId)} />
        {isZunTransaction && !isNftTransfer && total && (
          <DetailRow
            label="Total"
            variant="strong"
            value={formatCoinsWithSymbol(total, networkId)}
          />
        )}
      </View>
      {note && (
        <View style={styles.box}>
          <Text style={styles.label}>Note</Text>
          <Quotation>{note}</Quotation>
        </View>
      )}
      {isLedgerSigner && (
        <View style={[styles.box, styles.hint]}>
          <Icon name="hardware-chip-outline" size={20} color={primary} />
          <Text style={styles.hintText}>
            Review and confirm this transaction on your Ledger device when prompted.
          </Text>
        </View>
      )}
    </GlassCard>
  );
}

function SentAsset(props: TransactionVerificationProps) {
  const { amount, assetSymbol, assetId, assetImageUrl, nftToken } = props;
  const { isNftTransfer, isZunTransaction } = props;
  const styles = useThemedStyles(createStyles);
  const name =
    nftToken && (quoteUnlessName(nftToken.metadata?.name) || `Token #${nftToken.tokenId}`);
  const detail = isNftTransfer
    ? name
    : !isZunTransaction && assetId
      ? `Asset ID: ${assetId}`
      : undefined;
  return (
    <View style={styles.sent}>
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
        You&apos;re sending
      </Text>
      {isNftTransfer ? (
        <SentPicture isLarge url={nftToken?.imageUrl || assetImageUrl} />
      ) : (
        !isZunTransaction && <SentPicture url={assetImageUrl} />
      )}
      <SentAmount
        amount={isNftTransfer ? '1' : amount}
        symbol={isNftTransfer ? 'NFT' : assetSymbol}
      />
      {detail && <Text style={styles.label}>{detail}</Text>}
    </View>
  );
}

function LedgerBadge({ canSign }: Pick<TransactionVerificationProps, 'canSign'>) {
  const styles = useThemedStyles(createStyles);
  const { success, warning } = useThemeColors();
  const color = canSign ? success : warning;
  return (
    <Text style={[styles.ledger, { color, backgroundColor: withAlpha(color, 0.1) }]}>Ledger</Text>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    network: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      marginBottom: spacing.sm,
      paddingBottom: spacing.sm,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
    },
    dot: { width: spacing.sm, height: spacing.sm, borderRadius: borderRadius.pill },
    heading: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
    sent: { alignItems: 'center', gap: spacing.xs, paddingVertical: spacing.sm },
    warnings: { gap: spacing.sm, paddingBottom: spacing.sm },
    rows: { gap: spacing.sm, paddingVertical: spacing.xs },
    label: { ...typography.bodySmall, flexShrink: 1, color: colors.textSecondary },
    address: { ...typography.mono, fontFamily: monospace, color: colors.text },
    ledger: {
      ...typography.caption,
      overflow: 'hidden',
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.sm,
    },
    box: {
      gap: spacing.xs,
      marginTop: spacing.sm,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    hint: {
      flexDirection: 'row',
      gap: spacing.sm,
      backgroundColor: withAlpha(colors.primary, 0.1),
    },
    hintText: { ...typography.bodySmall, flex: 1, color: colors.text },
  });
