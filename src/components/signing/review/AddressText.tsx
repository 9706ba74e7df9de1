import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import { formatAddress } from '@/services/network/names/addressDisplay';
import { useAccounts } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** A short address, with the label of the account if it is in the wallet. Press it to see the full address. */
export function AddressText({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const ownAccount = useAccounts().find((account) => account.address === address);
  const [isFull, setIsFull] = useState(false);
  const short = formatAddress(address, 4, 4);
  if (short === address) return <Text style={styles.text}>{address}</Text>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[ownAccount?.label, address].filter(Boolean).join(', ')}
      hitSlop={12}
      onPress={() => setIsFull(!isFull)}
      style={styles.address}
    >
      {ownAccount?.label && <Text style={styles.text}>{ownAccount.label}</Text>}
      <Text style={[styles.text, styles.mono]}>{isFull ? address : short}</Text>
    </Pressable>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    address: { alignItems: 'flex-end' },
    text: { ...typography.bodySmall, textAlign: 'right', color: colors.text },
    mono: { fontFamily: monospace },
  });
