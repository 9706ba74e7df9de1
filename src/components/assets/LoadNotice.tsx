import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { AVAILABLE_NETWORKS, getNetworkDisplayName } from '@/services/network/networks';
import type { MultiNetworkBalance } from '@/services/network/types';
import { useMultiNetworkBalance } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

export type LoadState = 'running' | 'done' | 'failed';

interface LoadNoticeProps {
  accountId: string;
  loadState: LoadState;
  onRetry: () => void;
}

/** Says when what is shown is not all there is, or not how things are now. */
export function LoadNotice({ accountId, loadState, onRetry }: LoadNoticeProps) {
  const styles = useThemedStyles(createStyles);
  const { balance, lastUpdated } = useMultiNetworkBalance(accountId);
  const text = noticeOf(loadState, balance, lastUpdated);
  if (!text) return null;
  return (
    <View style={styles.notice}>
      <Text accessibilityLiveRegion="polite" style={styles.text}>
        {text}
      </Text>
      <GlassButton variant="secondary" size="sm" label="Try Again" onPress={onRetry} />
    </View>
  );
}

function noticeOf(
  loadState: LoadState,
  balance: MultiNetworkBalance | undefined,
  lastUpdated: number,
): string | undefined {
  if (loadState === 'running') return undefined;
  if (!balance) return 'Your balance could not be loaded. Check your connection.';
  if (loadState === 'failed') return `No connection. These values are from ${timeOf(lastUpdated)}.`;
  const silent = AVAILABLE_NETWORKS.filter((id) => !balance.sourceNetworks.includes(id));
  if (silent.length === 0) return undefined;
  const isKnown = silent.some((id) => balance.perNetworkAmounts[id] !== undefined);
  const names = silent.map(getNetworkDisplayName).join(' and ');
  return `${names} did not answer.${isKnown ? ' Its last known values are shown.' : ''}`;
}

/** The time alone for today's values, else the day as well. */
function timeOf(moment: number): string {
  const date = new Date(moment);
  const isToday = date.toDateString() === new Date().toDateString();
  const day = isToday ? undefined : 'medium';
  return date.toLocaleString(undefined, { dateStyle: day, timeStyle: 'short' });
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginTop: spacing.sm },
    text: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
