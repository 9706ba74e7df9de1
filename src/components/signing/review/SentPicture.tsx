import { StyleSheet, View } from 'react-native';

import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';
import { RemotePicture } from '@/components/ui/RemotePicture';

interface SentPictureProps {
  url?: string;
  /** An NFT is shown as the picture that it is, a token as a coin. */
  isLarge?: boolean;
}

export function SentPicture({ url, isLarge = false }: SentPictureProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const look = isLarge ? styles.large : styles.coin;
  return (
    <RemotePicture
      accessible={false}
      source={normalizeAssetImageUrl(url)}
      style={look}
      fallback={
        <View style={[look, styles.placeholder]}>
          <Icon
            name={isLarge ? 'image-outline' : 'disc-outline'}
            size={isLarge ? 48 : 24}
            color={textMuted}
          />
        </View>
      }
    />
  );
}

const COIN = 48;

const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    coin: { width: COIN, height: COIN, borderRadius: COIN / 2 },
    large: { width: 120, height: 120, borderRadius: borderRadius.md },
    placeholder: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.surfacePressed,
    },
  });
