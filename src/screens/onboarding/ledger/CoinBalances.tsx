/*
 * Reads the coin balance of one address on each available network and shows the results as one
 * line of text. `readCoins` turns a failed read into a gap, so the component has just two looks:
 * known balances, or a muted line while loading and when no network answered.
 */
import { StyleSheet, Text } from 'react-native';

import { NetworkService } from '@/services/network/NetworkService';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatNativeBalance } from '@/utils/numbers/formatting';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';

/** The coin balances of an address on all networks, by which users recognise their accounts. */
export function CoinBalances({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const { data } = useDebouncedQuery(address, () => readCoins(address));
  return (
    <Text numberOfLines={1} style={[styles.text, !data?.isKnown && styles.unknown]}>
      {data?.text ?? 'Loading balance...'}
    </Text>
  );
}

async function readCoins(address: string) {
  // The networks are asked at the same time, yet the results keep the order of
  // `AVAILABLE_NETWORKS`, whichever answers first.
  const coins = await Promise.all(
    AVAILABLE_NETWORKS.map(async (networkId) => {
      // Caught per network, because a single rejection would make `Promise.all` reject and lose
      // the other balances too.
      try {
        const amount = await NetworkService.getInstance(networkId).getCoinAmount(address);
        return formatCoinsWithSymbol(amount, networkId, formatNativeBalance);
      } catch (error) {
        console.error(`Failed to read the balance of ${address} on ${networkId}:`, error);
        return undefined;
      }
    }),
  );
  const known = coins.filter((coin) => coin !== undefined);
  // One answer is enough: if one of two networks fails, the text is the other's balance alone,
  // without a separator.
  const isKnown = known.length > 0;
  return { isKnown, text: isKnown ? known.join(' · ') : 'Balance unavailable' };
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    unknown: { fontWeight: '400', color: colors.textMuted },
  });
