import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import { formatAddress } from '@/services/network/names/addressDisplay';
import { useAccounts } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** An address in short, with the name of an own account beside it. Pressed, it shows itself in full. */
export function AddressText({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const own = useAccounts().find((account) => account.address === address);
  const [isFull, setIsFull] = useState(false);
  const short = formatAddress(address, 4, 4);
  if (short === address) return <Text style={styles.text}>{address}</Text>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[own?.label, address].filter(Boolean).join(', ')}
      hitSlop={12}
      onPress={() => setIsFull(!isFull)}
      style={styles.address}
    >
      {own?.label && <Text style={styles.text}>{own.label}</Text>}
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
