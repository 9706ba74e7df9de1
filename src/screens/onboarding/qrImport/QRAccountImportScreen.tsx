import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { LiveText } from '@/components/ui/content/LiveText';
import { QRCamera } from '@/components/qr/QRCamera';
import { ScanFrame } from '@/components/qr/ScanFrame';
import { DarkTop } from '@/components/shell/DarkTop';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { Icon, type IconName } from '@/components/ui/Icon';
import { PreviewTitle } from '@/screens/onboarding/preview/PreviewTitle';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useAccountScan } from './useAccountScan';

const formats = [
  'ARC-0300 account import URIs',
  '25-word mnemonic phrase',
  'Private key (hex)',
  'Address list (watch only)',
  'Multiple accounts (JSON)',
];
const refusal = {
  text: 'We need access to your camera to scan QR codes containing account information.',
};
const overlayTexts = { processing: 'Processing...', paused: 'Scanning paused' };

/** Scans a QR code that contains accounts. */
export function QRAccountImportScreen() {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const [isFront, setIsFront] = useState(false);
  const { state, scan, close } = useAccountScan();

  const overlay = state !== 'scanning' && (
    <View style={styles.veil}>
      <LiveText style={styles.title}>{overlayTexts[state]}</LiveText>
    </View>
  );
  return (
    <View style={styles.screen}>
      <DarkTop />
      <SafeAreaView edges={['top']} style={styles.header}>
        <HeaderButton icon="close" label="Close scanner" onPress={close} />
        <Text accessibilityRole="header" style={styles.title}>
          Import Accounts
        </Text>
        <HeaderButton
          icon="camera-reverse-outline"
          label="Switch camera"
          onPress={() => setIsFront(!isFront)}
        />
      </SafeAreaView>
      <QRCamera
        requestsOnMount
        facing={isFront ? 'front' : 'back'}
        refusal={refusal}
        onRead={scan}
        onCancel={close}
      >
        <ScanFrame side={250} inside={overlay}>
          <View style={[styles.card, { marginBottom: bottomPadding }]}>
            <PreviewTitle icon="qr-code-outline">Scan Account QR Code</PreviewTitle>
            <Text style={styles.text}>
              Position the QR code within the frame. Supported formats:
            </Text>
            <Text style={styles.text}>{formats.map((format) => `• ${format}`).join('\n')}</Text>
          </View>
        </ScanFrame>
      </QRCamera>
    </View>
  );
}

function HeaderButton(props: { icon: IconName; label: string; onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={props.label}
      onPress={props.onPress}
      style={styles.button}
    >
      <Icon name={props.icon} size={24} color={white} />
    </Pressable>
  );
}

/** The same in every theme, as the area around the camera picture is always dark. */
const white = '#FFFFFF';

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: colors.background },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: '#000000',
    },
    button: { padding: spacing.md },
    title: { ...typography.heading3, flexShrink: 1, textAlign: 'center', color: white },
    veil: { flex: 1, justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.7)' },
    card: {
      alignSelf: 'stretch',
      gap: spacing.xs,
      marginTop: 'auto',
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      backgroundColor: colors.background,
    },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
