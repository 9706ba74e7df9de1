import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { TokenPicture } from '@/components/assets/TokenPicture';
import type { PeerMetadata } from '@/services/walletconnect/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** A dApp's icon, name and URL. The dApp itself provides them, and nobody has verified them. */
export function DAppIdentity({ dApp, right }: { dApp: PeerMetadata; right?: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const [icon] = dApp.icons;
  return (
    <View style={styles.row}>
      {icon && <TokenPicture pictures={[icon]} icon="globe-outline" size={48} />}
      <View style={styles.texts}>
        <Text numberOfLines={2} style={styles.name}>
          {dApp.name}
        </Text>
        {/* Never truncated, because the owner of a long host name can only be recognised by its end */}
        {dApp.url !== '' && <Text style={styles.url}>{dApp.url}</Text>}
      </View>
      {right}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    texts: { flex: 1, minWidth: 0 },
    name: { ...typography.heading3, color: colors.text },
    url: { ...typography.bodySmall, color: colors.textSecondary },
  });
