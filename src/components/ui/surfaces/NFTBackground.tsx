import { BlurTargetView } from 'expo-blur';
import { useRef, type ComponentRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { lazyComponent } from '@/components/ui/lazyComponent';
import { getPictureOverlay } from '@/theme/nft/pictureSurfaces';
import { useTheme } from '@/theme/useTheme';
import { IsOnSurface } from './IsOnSurface';
import { PictureGradients } from './PictureGradients';
import { BlurTarget } from './SafeBlurView';

// Loaded on demand: few themes have a picture, and the first screen must open fast
const RemotePicture = lazyComponent('RemotePicture', () => import('@/components/ui/RemotePicture'));

const BLUR = 24;

interface NFTBackgroundProps {
  /** The picture is blurred and covered, so that texts outside of cards are readable, too. */
  isCalm?: boolean;
  children?: ReactNode;
}

/** The background of a screen: the colour of the theme or, for an NFT theme, the NFT's picture. */
export function NFTBackground({ isCalm = false, children }: NFTBackgroundProps) {
  const { theme, nftOverlayIntensity } = useTheme();
  const target = useRef<ComponentRef<typeof View>>(null);
  const picture = theme.backgroundImageUrl;

  return (
    <View style={[styles.fill, { backgroundColor: theme.colors.background }]}>
      {picture !== undefined && (
        <BlurTargetView ref={target} style={styles.picture} aria-hidden>
          <RemotePicture
            source={picture}
            contentFit="cover"
            blurRadius={isCalm ? BLUR : undefined}
            style={isCalm ? styles.blurred : StyleSheet.absoluteFill}
          />
          <View
            style={[
              StyleSheet.absoluteFill,
              { backgroundColor: getPictureOverlay(theme.mode, nftOverlayIntensity) },
            ]}
          />
          {isCalm ? (
            <View
              style={[StyleSheet.absoluteFill, { backgroundColor: theme.colors.glassBackground }]}
            />
          ) : (
            <PictureGradients dark={theme.mode === 'dark'} />
          )}
        </BlurTargetView>
      )}
      <BlurTarget.Provider value={picture === undefined ? null : target}>
        <IsOnSurface value={isCalm}>
          <View style={styles.fill}>{children}</View>
        </IsOnSurface>
      </BlurTarget.Provider>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // A blurred picture has faint edges
  blurred: { position: 'absolute', inset: -2 * BLUR },
  picture: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
