import { StyleSheet, View } from 'react-native';

import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';
import { RemotePicture } from '@/components/ui/RemotePicture';

interface SentPictureProps {
  url?: string;
  /** For the picture of an NFT. The logo of a token is small and round. */
  isLarge?: boolean;
}

export function SentPicture({ url, isLarge = false }: SentPictureProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const shape = isLarge ? styles.large : styles.logo;
  return (
    <RemotePicture
      accessible={false}
      source={normalizeAssetImageUrl(url)}
      style={shape}
      fallback={
        <View style={[shape, styles.placeholder]}>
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

const LOGO_SIZE = 48;

const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    logo: { width: LOGO_SIZE, height: LOGO_SIZE, borderRadius: LOGO_SIZE / 2 },
    large: { width: 120, height: 120, borderRadius: borderRadius.md },
    placeholder: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.surfacePressed,
    },
  });
