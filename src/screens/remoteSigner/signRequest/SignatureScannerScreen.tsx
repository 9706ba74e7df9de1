import { type RouteProp, StackActions, useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { AnimatedQRScanner } from '@/components/qr/AnimatedQRScanner';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { Note } from '@/components/ui/content/Note';
import { Screen } from '@/components/ui/layout/Screen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { handleSignedResponse } from './handleSignedResponse';

/** Scans the signer phone's response to the request that is shown on the screen below. */
export function SignatureScannerScreen() {
  const { requestId } = useRoute<RouteProp<RouteParamList, 'SignatureScanner'>>().params;
  const navigation = useNavigation();
  const close = useCloseScreen();
  const styles = useThemedStyles(createStyles);
  const [isProcessing, setIsProcessing] = useState(false);

  /** The scanner is paused until `resumeScanning` is called. */
  async function handleScan(text: string, resumeScanning: () => void): Promise<void> {
    setIsProcessing(true);
    const { status, title, message } = await handleSignedResponse(text, requestId);
    setIsProcessing(false);
    const next = {
      signed: () => navigation.isFocused() && navigation.dispatch(StackActions.popToTop()),
      refused: close,
      ignored: resumeScanning,
    };
    showDialog(title, message, [{ text: 'OK', onPress: next[status] }]);
  }

  function cancel(): void {
    useRemoteSignerStore.getState().cancelPendingSignatureRequest(requestId);
    close();
  }

  return (
    <Screen>
      <UniversalHeader
        title="Scan Signed Response"
        showBackButton
        onBackPress={cancel}
        showAccountSelector={false}
      />
      <View style={styles.banner}>
        <Note icon="time-outline" color="primary">
          Waiting for signed response from signer device...
        </Note>
      </View>
      <View style={styles.camera}>
        <AnimatedQRScanner
          requestsOnMount
          instructionsText="Scan the signed transaction QR code from your signer device"
          onScan={handleScan}
          onError={(message) => showDialog('Scan Error', message)}
        />
        {isProcessing && (
          <View style={[StyleSheet.absoluteFill, styles.cover]}>
            <AuthorisationProgress title="Processing response..." />
          </View>
        )}
      </View>
    </Screen>
  );
}

const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    banner: { padding: spacing.md },
    camera: { flex: 1 },
    cover: { justifyContent: 'center', backgroundColor: colors.background },
  });
