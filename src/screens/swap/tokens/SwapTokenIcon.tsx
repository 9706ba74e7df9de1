import type { ImageSource } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';

import { TokenPicture } from '@/components/assets/TokenPicture';
import { getNetworkConfig, NetworkId } from '@/services/network/networks';
import type { SwapToken } from '@/services/swap/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

type TokenImageSource = { type: 'uri'; uri: string } | { type: 'local'; source: ImageSource };

export function getTokenImageSource(
  { id, logoUrl }: Pick<SwapToken, 'id' | 'logoUrl'>,
  networkId: NetworkId = NetworkId.ZUN_MAINNET,
): TokenImageSource | null {
  if (logoUrl?.trim()) return { type: 'uri', uri: logoUrl };
  if (id !== 0) return null;
  return { type: 'local', source: getNetworkConfig(networkId).nativeTokenImage as ImageSource };
}

interface SwapTokenIconProps {
  /** Absent if the provider didn't name the token. */
  token?: SwapToken;
  networkId: NetworkId;
  size: number;
}

/** The token's picture or, without one, the first letter of its symbol. */
export function SwapTokenIcon({ token, networkId, size }: SwapTokenIconProps) {
  const styles = useThemedStyles(createStyles);
  const image = token && getTokenImageSource(token, networkId);
  if (image)
    return (
      <TokenPicture pictures={[image.type === 'uri' ? image.uri : image.source]} size={size} />
    );
  const [letter] = token?.symbol.replace(/^“/, '') || '?';
  return (
    <View aria-hidden style={[styles.badge, { width: size, height: size, borderRadius: size / 2 }]}>
      <Text allowFontScaling={false} style={[styles.letter, { fontSize: size / 2 }]}>
        {letter}
      </Text>
    </View>
  );
}

const createStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    badge: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.surfacePressed,
    },
    letter: { fontWeight: '700', color: colors.text },
  });
