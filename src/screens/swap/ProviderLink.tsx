import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { openLink } from '@/platform/sharing/openLink';
import type { NetworkId } from '@/services/network/networks';
import { SwapService } from '@/services/swap/SwapService';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

const failures = { cannot: 'Cannot open this URL', failed: 'Failed to open URL' };

export function ProviderLink({ networkId }: { networkId: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { name, url, provider } = SwapService.getProviderInfo(networkId);
  return (
    <View style={[styles.line, styles.whole]}>
      <Text style={styles.text}>Powered by</Text>
      <Pressable
        accessibilityRole="link"
        hitSlop={12}
        onPress={() => void openLink(url, failures)}
        style={styles.line}
      >
        {provider === 'snowball' && <Icon name="snow" size={16} color={primary} />}
        <Text style={[styles.text, styles.link]}>{name}</Text>
      </Pressable>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    line: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.xs,
    },
    whole: { alignSelf: 'center' },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    link: { fontWeight: '600', color: colors.primary },
  });
