import { StyleSheet, Text } from 'react-native';

import { formatAddress } from '@/services/network/names/addressDisplay';
import { useAccounts } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/**
 * The label and the short address of an account in the wallet. Any other address is shown in full, because
 * similar-looking ones may differ only in the middle.
 */
export function AddressText({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const ownAccount = useAccounts().find((account) => account.address === address);
  if (!ownAccount)
    return (
      <Text selectable style={[styles.text, styles.mono]}>
        {address}
      </Text>
    );
  return (
    <Text style={styles.text}>
      {ownAccount.label && `${ownAccount.label} `}
      <Text accessibilityLabel={address} style={styles.mono}>
        {formatAddress(address, 4, 4)}
      </Text>
    </Text>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, maxWidth: '100%', color: colors.text },
    mono: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
  });
