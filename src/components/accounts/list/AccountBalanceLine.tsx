import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { FRESH_TIME } from '@/stores/wallet/loading';
import {
  useAccountBalance,
  useCoinAmount,
  useIsCoinUpdatedBefore,
  useWalletStore,
} from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { animation } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { wait } from '@/utils/async/wait';
import { retryWithBackoff } from '@/utils/async/retryWithBackoff';
import { formatNativeBalance } from '@/utils/numbers/formatting';

interface AccountBalanceLineProps {
  accountId: string;
  /** Shown in place of the wallet's amount; numbers are base units. */
  given?: number | bigint | string;
}

/** An account's native coins on the current network. */
export function AccountBalanceLine({ accountId, given }: AccountBalanceLineProps) {
  const styles = useThemedStyles(createStyles);
  const { nativeToken } = useCurrentNetworkConfig();
  const { error } = useAccountBalance(accountId);
  const known = useCoinAmount(accountId);
  const [opened] = useState(() => Date.now());
  const isOld = useIsCoinUpdatedBefore(accountId, opened - FRESH_TIME) && given === undefined;
  const amount = given ?? known;

  // Only a row that is on the screen asks, and again until it is answered
  useEffect(
    () => (given === undefined ? retryWithBackoff(() => load(accountId)) : undefined),
    [accountId, given, nativeToken],
  );

  let text = 'Loading...';
  if (amount === undefined && error) text = 'Unavailable';
  if (amount !== undefined) {
    text = `${typeof amount === 'string' ? amount : formatNativeBalance(amount)} ${nativeToken}`;
  }
  // Until the network has answered, what was known before must not pass as current
  if (isOld && known !== undefined) text = `was ${text}`;
  return <Text style={[styles.text, isOld && styles.unknown]}>{text}</Text>;
}

async function load(accountId: string): Promise<boolean> {
  await wait(animation.duration.slow); // the sheet is still on its way in
  if ((await getAppModeEarly()) === 'signer') return true;
  await useWalletStore.getState().loadAccountBalance(accountId);
  return !useWalletStore.getState().accountStates[accountId]?.balanceError;
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    unknown: { fontWeight: '400', color: colors.textMuted },
  });
