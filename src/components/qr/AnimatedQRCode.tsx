import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { type AnimatedQREncoding, AnimatedQRService } from '@/utils/codecs/animatedQr';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useVisibility } from '@/components/hooks/useVisibility';
import { StaticQRCode, type StaticQRCodeProps } from './StaticQRCode';

interface AnimatedQRCodeProps extends Pick<
  StaticQRCodeProps,
  'size' | 'color' | 'backgroundColor' | 'label'
> {
  data: string;
  showFrameCounter?: boolean;
  showControls?: boolean;
  onEncodingComplete?: (encoding: AnimatedQREncoding) => void;
}

/** Shows a text as a QR code. A long text is split into several codes, which are shown one after another. */
export function AnimatedQRCode({
  data,
  size = 220,
  showFrameCounter = true,
  showControls = true,
  onEncodingComplete,
  ...codeProps
}: AnimatedQRCodeProps) {
  const styles = useThemedStyles(createStyles);
  const { encoding, error } = useMemo(() => encode(data), [data]);
  const reportEncoding = useStableCallback(onEncodingComplete);
  useEffect(() => {
    if (encoding) reportEncoding(encoding);
  }, [encoding, reportEncoding]);

  if (!encoding) return <Failure message={error.message} size={size} />;
  const { frames, isAnimated, originalSize, fps } = encoding;
  return (
    <View style={styles.content}>
      {isAnimated ? (
        <Frames
          key={data}
          encoding={encoding}
          showFrameCounter={showFrameCounter}
          showControls={showControls}
          size={size}
          {...codeProps}
        />
      ) : (
        <StaticQRCode text={frames[0]!} size={size} {...codeProps} />
      )}
      <Text style={styles.caption}>
        {`${originalSize} bytes${isAnimated ? ` • ${fps} fps` : ''}`}
      </Text>
    </View>
  );
}

type Encoded =
  { encoding: AnimatedQREncoding; error?: undefined } | { encoding?: undefined; error: Error };

function encode(data: string): Encoded {
  try {
    return { encoding: AnimatedQRService.encode(data) };
  } catch (error) {
    console.error('AnimatedQRCode encoding error:', error);
    return { error: error instanceof Error ? error : new Error('Failed to encode data') };
  }
}

interface FramesProps extends Omit<StaticQRCodeProps, 'text'> {
  encoding: AnimatedQREncoding;
  showFrameCounter: boolean;
  showControls: boolean;
}

function Frames({ encoding, showFrameCounter, showControls, ...codeProps }: FramesProps) {
  const { frames, frameCount, fps } = encoding;
  const styles = useThemedStyles(createStyles);
  const [position, setPosition] = useState(0);
  const [isPlaying, setIsPlaying] = useState(true);
  // On a large screen another phone may scan the code while the user is in another app beside this one
  const { isFocused, isLocked } = useVisibility();
  const isHidden = !isFocused || isLocked;
  const moveBy = (offset: number) =>
    setPosition((current) => (current + offset + frameCount) % frameCount);

  useEffect(() => {
    if (!isPlaying || isHidden) return;
    const timer = setInterval(
      () => setPosition((current) => (current + 1) % frameCount),
      1000 / fps,
    );
    return () => clearInterval(timer);
  }, [isPlaying, isHidden, frameCount, fps]);

  return (
    <>
      <StaticQRCode text={frames[position]!} {...codeProps} />
      {showFrameCounter && (
        <Text style={styles.counter}>{`Frame ${position + 1} / ${frameCount}`}</Text>
      )}
      <Text style={styles.badge}>Animated QR</Text>
      {showControls && (
        <View style={styles.controls}>
          <GlassButton
            variant="secondary"
            size="sm"
            icon="play-skip-back"
            accessibilityLabel="Previous frame"
            onPress={() => moveBy(-1)}
          />
          <GlassButton
            variant="secondary"
            size="sm"
            icon={isPlaying ? 'pause' : 'play'}
            accessibilityLabel={isPlaying ? 'Pause' : 'Play'}
            onPress={() => setIsPlaying(!isPlaying)}
          />
          <GlassButton
            variant="secondary"
            size="sm"
            icon="play-skip-forward"
            accessibilityLabel="Next frame"
            onPress={() => moveBy(1)}
          />
        </View>
      )}
    </>
  );
}

function Failure({ message, size }: { message: string; size: number }) {
  const styles = useThemedStyles(createStyles);
  const { error } = useThemeColors();
  return (
    <View style={[styles.failure, { width: size, height: size }]}>
      <Icon name="warning-outline" size={32} color={error} />
      <Text style={styles.message}>{message}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.sm },
    caption: { ...typography.caption, color: colors.textMuted },
    counter: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    badge: {
      ...typography.caption,
      paddingHorizontal: spacing.sm,
      paddingVertical: spacing.xs,
      borderRadius: borderRadius.pill,
      overflow: 'hidden',
      color: colors.primary,
      backgroundColor: colors.surfacePressed,
    },
    controls: { flexDirection: 'row', gap: spacing.sm },
    failure: {
      alignSelf: 'center',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
    },
    message: { ...typography.bodySmall, textAlign: 'center', color: colors.error },
  });
