/*
 * Shows a remote picture in a square frame, with an icon and an optional text as the fallback. The
 * frame has its full size from the start, so the layout around it doesn't move when the picture
 * arrives or fails.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { RemotePicture } from '@/components/ui/RemotePicture';

interface NFTPictureProps {
  url?: string;
  size: number;
  /** Shown if there is no picture. */
  icon?: IconName;
  /**
   * Part of the fallback, below the icon. By default there is only the icon.
   */
  missingText?: string;
  /** For screen readers. They ignore a picture without a label. */
  label?: string;
  onError?: () => void;
}

/** The picture of an NFT, which fades in when it has loaded. */
export function NFTPicture({
  url,
  size,
  icon = 'image-outline',
  missingText,
  label = '',
  onError,
}: NFTPictureProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  // The picture fills the frame, whose hidden overflow cuts it to the rounded corners. The url is
  // also the recycling key, so the key changes along with the picture when a list reuses the view.
  // The icon takes a fifth of the size but at least 28: a frame of 100 gets 28, one of 300 gets
  // 60.
  return (
    <View style={[styles.frame, { width: size, height: size }]}>
      <RemotePicture
        accessible={label !== ''}
        accessibilityLabel={label}
        source={url}
        recyclingKey={url}
        contentFit="cover"
        transition={200}
        onError={onError}
        style={StyleSheet.absoluteFill}
        fallback={
          <>
            <Icon name={icon} size={Math.max(28, size / 5)} color={textMuted} style={styles.icon} />
            {missingText && <Text style={styles.missing}>{missingText}</Text>}
          </>
        }
      />
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    frame: {
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: borderRadius.lg,
      backgroundColor: colors.surfacePressed,
    },
    icon: { opacity: 0.5 },
    missing: { ...typography.bodySmall, marginTop: spacing.sm, color: colors.textMuted },
  });
