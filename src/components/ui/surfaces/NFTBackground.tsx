import { BlurTargetView } from 'expo-blur';
import { useRef, type ComponentRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { lazyComponent } from '@/components/ui/lazyComponent';
import { getPictureOverlay } from '@/theme/nft/pictureSurfaces';
import { useTheme } from '@/theme/useTheme';
import { PictureGradients } from './PictureGradients';
import { BlurTarget } from './SafeBlurView';

// Loaded on demand: few themes have a picture, and the first screen must open fast
const RemotePicture = lazyComponent('RemotePicture', () => import('@/components/ui/RemotePicture'));

/** The background of a screen: the colour of the theme or, for an NFT theme, the NFT's picture. */
export function NFTBackground({ children }: { children?: ReactNode }) {
  const { theme, nftOverlayIntensity } = useTheme();
  const target = useRef<ComponentRef<typeof View>>(null);
  const picture = theme.backgroundImageUrl;

  return (
    <View style={[styles.fill, { backgroundColor: theme.colors.background }]}>
      {picture !== undefined && (
        <BlurTargetView ref={target} style={styles.picture} aria-hidden>
          <RemotePicture source={picture} contentFit="cover" style={StyleSheet.absoluteFill} />
          <View
            style={[
              StyleSheet.absoluteFill,
              { backgroundColor: getPictureOverlay(theme.mode, nftOverlayIntensity) },
            ]}
          />
          <PictureGradients dark={theme.mode === 'dark'} />
        </BlurTargetView>
      )}
      <BlurTarget.Provider value={picture === undefined ? null : target}>
        <View style={styles.fill}>{children}</View>
      </BlurTarget.Provider>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  picture: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
