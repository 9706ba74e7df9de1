import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, use, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { AnimatedQRDecodeProgress } from '@/utils/codecs/animatedQr';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { useAppWidth } from '@/platform/views/AppFrame';
import { QRCamera } from './QRCamera';
import { ScanFrame } from './ScanFrame';
import { type FrameReaderProps, useFrameReader } from './useFrameReader';

interface AnimatedQRScannerProps extends FrameReaderProps {
  /** Shown above the square. */
  overlayContent?: ReactNode;
  showProgress?: boolean;
  instructionsText?: string;
  /** Resets the scanner whenever its screen gets the focus. */
  autoResetOnFocus?: boolean;
  /** Uses a smaller square, for a scanner that doesn't fill the screen. */
  compact?: boolean;
  /** Requests the camera permission when mounted. */
  requestsOnMount?: boolean;
}

/** Scans a text from one or several QR codes on another screen. */
export function AnimatedQRScanner({
  overlayContent,
  showProgress = true,
  instructionsText = 'Position the QR code within the frame',
  autoResetOnFocus = true,
  compact = false,
  requestsOnMount,
  ...handlers
}: AnimatedQRScannerProps) {
  const styles = useThemedStyles(createStyles);
  const width = useAppWidth();
  const { read, reset, progress } = useFrameReader(handlers);
  const navigation = use(NavigationContext);

  useEffect(() => {
    if (autoResetOnFocus) return navigation?.addListener('focus', reset);
  }, [autoResetOnFocus, navigation, reset]);

  return (
    <QRCamera onRead={read} requestsOnMount={requestsOnMount}>
      <ScanFrame side={compact ? Math.min(0.55 * width, 220) : 0.75 * width} above={overlayContent}>
        <Text style={compact ? styles.text : styles.instructions}>{instructionsText}</Text>
        {progress && (
          <>
            <Text style={styles.text}>Receiving animated QR...</Text>
            {showProgress && <Progress {...progress} />}
            <GlassButton size="sm" label="Reset Scanner" onPress={reset} />
          </>
        )}
      </ScanFrame>
    </QRCamera>
  );
}

function Progress({ progress, receivedCount }: AnimatedQRDecodeProgress) {
  const styles = useThemedStyles(createStyles);
  const percent = Math.round(progress);
  return (
    <>
      <View
        role="progressbar"
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        style={styles.track}
      >
        <View style={[styles.bar, { width: `${percent}%` }]} />
      </View>
      <Text style={styles.text}>{`${percent}% • ${receivedCount} frames`}</Text>
    </>
  );
}

/** The texts are above the camera picture, whatever the theme. */
const white = '#FFFFFF';

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    instructions: { ...typography.body, textAlign: 'center', color: white },
    text: { ...typography.bodySmall, textAlign: 'center', color: white },
    track: {
      width: '80%',
      height: spacing.sm,
      borderRadius: borderRadius.pill,
      overflow: 'hidden',
      backgroundColor: 'rgba(255, 255, 255, 0.3)',
    },
    bar: { height: '100%', backgroundColor: colors.primary },
  });
