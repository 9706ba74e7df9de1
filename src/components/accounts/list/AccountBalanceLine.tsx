import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { useTakesLong } from '@/components/hooks/useTakesLong';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { useCurrentNetwork } from '@/stores/networkStore';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { FRESH_TIME } from '@/stores/wallet/loading';
import {
  useAccountBalance,
  useCoinAmount,
  useIsCoinUpdatedBefore,
  useWalletStore,
} from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE, animation } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { wait } from '@/utils/async/wait';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';
import { formatNativeBalance } from '@/utils/numbers/formatting';

/** In ms. Usually the balance is loaded by then, or it is known that it can't be. */
const LOADING_TIME = 2_000;

interface AccountBalanceLineProps {
  accountId: string;
  /** Replaces the account's balance. Numbers are base units. */
  given?: number | bigint | string;
}

/** An account's balance of the current network's coin. */
export function AccountBalanceLine({ accountId, given }: AccountBalanceLineProps) {
  const styles = useThemedStyles(createStyles);
  const networkId = useCurrentNetwork();
  const { error } = useAccountBalance(accountId);
  const known = useCoinAmount(accountId);
  const [opened] = useState(() => Date.now());
  const isOld = useIsCoinUpdatedBefore(accountId, opened - FRESH_TIME) && given === undefined;
  const isStillOld = useTakesLong(isOld, LOADING_TIME);
  const amount = given ?? known;

  // Loaded by the row itself, so that only the balances of rendered rows are loaded
  useEffect(
    () => (given === undefined ? retryWithBackoff(() => load(accountId)) : undefined),
    [accountId, given, networkId],
  );

  let text = 'Loading...';
  if (amount === undefined && error) text = 'Unavailable';
  if (amount !== undefined) text = formatCoinsWithSymbol(amount, networkId, formatNativeBalance);
  // An old balance must not look like the current one. While that is loading, the colour is enough
  if (isStillOld && known !== undefined) text = `was ${text}`;
  return (
    <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[styles.text, isOld && styles.unknown]}>
      {text}
    </Text>
  );
}

async function load(accountId: string): Promise<boolean> {
  await wait(animation.duration.slow); // until the sheet has opened, so that its animation stays smooth
  if ((await getAppModeEarly()) === 'signer') return true;
  await useWalletStore.getState().loadAccountBalance(accountId);
  return !useWalletStore.getState().accountStates[accountId]?.balanceError;
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    unknown: { fontWeight: '400', color: colors.textMuted },
  });
