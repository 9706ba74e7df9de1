/*
 * Draws one NFT as a tile that can be pressed, with marks for one that is owned or being
 * processed. It holds no state: a picture that fails is reported through `onImageError`, and the
 * parent answers with `hasImageFailed`, after which the tile asks for no picture. The name and id
 * are also read out as one label, such as "Cat, #12, yours".
 */
import { memo } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { NFTPicture } from '@/components/nft/NFTPicture';

interface NFTTileProps {
  nft: NFTToken;
  width: number;
  /**
   * If true, `NFTPicture` gets no url, just as for an NFT without a valid image. Once the parent
   * clears the error, the url is passed again and the picture gets another try.
   */
  hasImageFailed: boolean;
  /**
   * While this is true the tile ignores presses, shows a spinner over the picture and is announced
   * as busy.
   */
  isProcessing: boolean;
  isOwned: boolean;
  onPress: (nft: NFTToken) => void;
  /**
   * If missing, the hint about holding the tile is left out too.
   */
  onLongPress?: (nft: NFTToken) => void;
  onImageError: (contractId: number, tokenId: string) => void;
}

/** An NFT in a grid, with its picture, name and id. */
export const NFTTile = memo(function NFTTile(props: NFTTileProps) {
  const { nft, width, hasImageFailed, isProcessing, isOwned } = props;
  const { onPress, onLongPress, onImageError } = props;
  const { contractId, tokenId } = nft;
  const styles = useThemedStyles(createStyles);
  const { buttonText, success } = useThemeColors();
  const name = NFTService.getDisplayName(nft);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[name, `#${tokenId}`, isOwned && 'yours'].filter(Boolean).join(', ')}
      accessibilityHint={onLongPress && 'Hold to give the app its colors'}
      accessibilityState={{ busy: isProcessing }}
      disabled={isProcessing}
      onPress={() => onPress(nft)}
      onLongPress={onLongPress && (() => onLongPress(nft))}
      style={({ pressed }) => [{ width }, pressed && styles.pressed]}
    >
      <View>
        <NFTPicture
          url={!hasImageFailed && NFTService.hasValidImage(nft) ? nft.imageUrl : undefined}
          size={width}
          onError={() => onImageError(contractId, tokenId)}
        />
        {isProcessing && (
          <View style={styles.overlay}>
            <ActivityIndicator color={buttonText} />
          </View>
        )}
        {isOwned && (
          <View style={styles.badge}>
            <Icon name="checkmark-circle" size={BADGE - 2} color={success} />
          </View>
        )}
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.id}>
          #{tokenId}
        </Text>
      </View>
    </Pressable>
  );
});

/**
 * The size of the round badge. Its icon is 2 smaller, so 22 in 24, which leaves a rim of 1 in the
 * surface color around it. The constant may stand below the component because it is read only
 * during rendering.
 */
const BADGE = 24;

/**
 * `overlay` and `badge` are positioned within the `View` around the picture, so the spinner
 * doesn't cover the name. The badge is rendered after the overlay and stays visible on top of it.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    pressed: { opacity: 0.8 },
    overlay: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.lg,
      backgroundColor: colors.overlay,
    },
    badge: {
      position: 'absolute',
      top: spacing.sm,
      right: spacing.sm,
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surface,
    },
    texts: { marginTop: spacing.sm },
    name: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    id: { ...typography.caption, fontFamily: monospace, color: colors.textSecondary },
  });
