import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { showDialog } from '@/platform/dialogs/dialogs';
import { copyToClipboard } from '@/platform/sharing/copyToClipboard';
import type { ChatMessage } from '@/services/messaging/types';
import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { openExplorer } from '@/components/web/openExplorer';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { getTransactionUrl } from '@/services/network/explorer';
import { getNetworkConfig } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatNumber } from '@/utils/numbers/formatting';

/** The details of the transaction that contains the message. */
export function MessageDetails({ message }: { message: ChatMessage }) {
  const styles = useThemedStyles(createStyles);
  const { id, content, isElsewhere, timestamp, fee, confirmedRound } = message;
  const actions = {
    Explorer: () => openMessage(id),
    'Copy TX ID': () =>
      copyToClipboard(id, 'Transaction ID copied to clipboard', { title: 'Copied' }),
    ...(!isElsewhere && {
      'Copy Text': () =>
        copyToClipboard(content, 'Message copied to clipboard', { title: 'Copied' }),
    }),
  };
  return (
    <View style={styles.panel}>
      <DetailRow label="Time" value={new Date(timestamp).toLocaleString()} />
      {!!fee && <DetailRow label="Fee" value={formatCoinsWithSymbol(fee, MESSAGING_NETWORK)} />}
      {!!confirmedRound && <DetailRow label="Block" value={formatNumber(confirmedRound)} />}
      <View style={styles.actions}>
        {Object.entries(actions).map(([label, onPress]) => (
          <GlassButton
            key={label}
            variant="secondary"
            size="sm"
            label={label}
            onPress={onPress}
            style={styles.action}
          />
        ))}
      </View>
    </View>
  );
}

async function openMessage(transactionId: string): Promise<void> {
  if (!getNetworkConfig(MESSAGING_NETWORK).blockExplorerUrl)
    return showDialog('Unavailable', 'Cannot open explorer for this message.');
  await openExplorer(getTransactionUrl(encodeURIComponent(transactionId), MESSAGING_NETWORK));
}

const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    panel: {
      width: '100%',
      maxWidth: 380,
      gap: spacing.xs,
      padding: 12,
      borderRadius: borderRadius.md,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border,
      backgroundColor: colors.surface,
    },
    actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.xs, marginTop: spacing.xs },
    action: { flexGrow: 1 },
  });
