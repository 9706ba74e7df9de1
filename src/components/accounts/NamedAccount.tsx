/*
 * Shows an account's picture beside its full label and its shortened address. Everything comes
 * from the record passed in, and nothing reacts to presses.
 */
import { StyleSheet, Text, View } from 'react-native';

import type { AccountRecord } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountAvatar } from './avatar/AccountAvatar';

/** An account of the wallet as in the headers of screens: people recognise their own by the picture and the name. */
export function NamedAccount({ account }: { account: AccountRecord }) {
  const styles = useThemedStyles(createStyles);
  // The label may be empty, and then the address stands alone. `!!` turns the empty string into
  // false, because React Native doesn't accept bare strings outside a `Text`.
  const { address, label } = account;
  return (
    <View style={styles.account}>
      <AccountAvatar account={account} address={address} size={28} />
      <View style={styles.texts}>
        {!!label && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
            {label}
          </Text>
        )}
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.address}>
          {formatAddress(address)}
        </Text>
      </View>
    </View>
  );
}

/**
 * `maxWidth` and `flexShrink` keep the row within its parent. As the texts have no line limit, a
 * long label wraps instead of being cut.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    account: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, maxWidth: '100%' },
    texts: { flexShrink: 1 },
    label: { ...typography.bodySmall, fontWeight: '700', color: colors.text },
    address: { ...typography.caption, fontFamily: monospace, color: colors.textSecondary },
  });
