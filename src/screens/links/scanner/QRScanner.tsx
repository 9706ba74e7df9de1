import { Pressable, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView, useSafeAreaInsets } from 'react-native-safe-area-context';

import { LiveText } from '@/components/ui/content/LiveText';
import { QRCamera } from '@/components/qr/QRCamera';
import { ScanFrame } from '@/components/qr/ScanFrame';
import { DarkTop } from '@/components/shell/DarkTop';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { useAppWidth } from '@/platform/views/AppFrame';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { type QRScannerProps, useScanRouting } from './useScanRouting';

/** For texts above the camera's image. They look the same in all themes. */
const white = '#FFFFFF';

const refusal = {
  text: 'Please enable camera access to scan QR codes',
  action: 'Enable Camera',
};

export function QRScanner(props: QRScannerProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const side = Math.min(0.7 * useAppWidth(), 280);
  const { isProcessing, scan, paste } = useScanRouting(props);

  const title = (
    <Text accessibilityRole="header" maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.title}>
      Scan QR Code
    </Text>
  );
  const pasteButton = (variant: 'primary' | 'secondary') => (
    <GlassButton
      variant={variant}
      icon="clipboard-outline"
      label="Paste URI from Clipboard"
      disabled={isProcessing}
      onPress={() => void paste()}
    />
  );
  return (
    <View style={styles.screen}>
      <QRCamera
        onRead={scan}
        requestsOnMount
        refusal={refusal}
        alternative={pasteButton('secondary')}
        onCancel={props.onClose}
      >
        <DarkTop />
        <ScanFrame side={side} above={title}>
          <LiveText maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.instructions}>
            {isProcessing ? 'Processing...' : 'Position the QR code within the frame to scan'}
          </LiveText>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
            Supports WalletConnect and Zun/Algorand/Ruru payment requests
          </Text>
          <View style={{ marginBottom: bottom }}>{pasteButton('primary')}</View>
        </ScanFrame>
      </QRCamera>
      <SafeAreaView edges={['top']} style={styles.corner}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Close scanner"
          onPress={props.onClose}
          style={styles.close}
        >
          <Icon name="close" size={24} color={white} />
        </Pressable>
      </SafeAreaView>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1, justifyContent: 'center', backgroundColor: colors.background },
    corner: { position: 'absolute', top: 0 },
    close: {
      width: 44,
      height: 44,
      margin: spacing.md,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
      backgroundColor: 'rgba(0, 0, 0, 0.6)',
    },
    title: {
      ...typography.heading2,
      marginBottom: spacing.lg,
      paddingHorizontal: spacing.xxl, // beside the close button, where the screen is low
      textAlign: 'center',
      color: white,
    },
    instructions: { ...typography.body, textAlign: 'center', color: white },
    text: { ...typography.bodySmall, marginBottom: spacing.sm, textAlign: 'center', color: white },
  });
