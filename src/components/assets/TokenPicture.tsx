import type { ImageSource } from 'expo-image';
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';
import { RemotePicture } from '@/components/ui/RemotePicture';

export type Picture = string | ImageSource;

interface TokenPictureProps {
  /** In order of preference. The first one that loads is shown. */
  pictures: readonly (Picture | undefined)[];
  size: number;
  /** Shown if none of them loads. */
  icon?: IconName;
}

/** The round picture of a token or a dApp. Hidden from screen readers. */
export const TokenPicture = memo(function TokenPicture({
  pictures,
  size,
  icon = 'disc',
}: TokenPictureProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const disc = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[styles.disc, disc]} aria-hidden importantForAccessibility="no-hide-descendants">
      {pictures.reduceRight<ReactNode>(
        (next, picture) => (
          <RemotePicture source={picture} style={disc} contentFit="cover" fallback={next} />
        ),
        <Icon name={icon} size={size / 2} color={primary} />,
      )}
    </View>
  );
}, hasSameProps);

/** Compares the elements of `pictures`, as callers pass a new array on each render. */
function hasSameProps(last: TokenPictureProps, next: TokenPictureProps): boolean {
  return (
    last.size === next.size &&
    last.icon === next.icon &&
    last.pictures.length === next.pictures.length &&
    last.pictures.every((picture, place) => picture === next.pictures[place])
  );
}

const createStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    disc: {
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      backgroundColor: colors.surfacePressed,
    },
  });
