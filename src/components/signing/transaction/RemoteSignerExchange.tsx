import { ActivityIndicator, StyleSheet, Text } from 'react-native';

import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import type { RemoteSignerStatus, TransactionAuthState } from '@/services/authorisation/authState';
import type { TransactionAuthController } from '@/services/authorisation/TransactionAuthController';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { ExchangeSteps } from '@/components/qr/ExchangeSteps';
import { InlineScanner } from '@/components/qr/InlineScanner';

interface RemoteSignerExchangeProps {
  controller: TransactionAuthController;
  state: TransactionAuthState;
  onCancel: () => void;
}

const texts: Partial<Record<RemoteSignerStatus, [title: string, message: string]>> = {
  displaying_request: [
    'Scan with Signer Device',
    'Use your air-gapped signer device to scan this QR code and sign the transaction.',
  ],
  waiting_signature: [
    'Scan Signed Response',
    'After signing on your signer device, scan the response QR code below.',
  ],
  processing_response: ['Processing', 'Verifying and submitting your signed transaction...'],
};
const steps = [
  'Scan this QR with your signer device',
  'Review and sign on the signer',
  'Tap "Scan Response" below',
];
const preparingTexts = ['Remote Signer', 'Preparing remote signing request...'] as const;

/** Shows the request as a QR code for the signer phone, then scans its response. */
export function RemoteSignerExchange({ controller, state, onCancel }: RemoteSignerExchangeProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { remoteSignerStatus: status, remoteSignerRequest: request } = state;
  const [title, message] = texts[status] ?? preparingTexts;
  const isShowing = status === 'displaying_request';
  const isScanning = status === 'waiting_signature';
  return (
    <>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.message}>{message}</Text>
      {isScanning && (
        <InlineScanner
          instructionsText="Scan the signed response from your signer device"
          onScan={(text, resumeScanning) =>
            void handleScannedText(controller, text, resumeScanning)
          }
          onError={(error) => console.error('Remote signer scan error:', error)}
        />
      )}
      {isShowing && request && (
        <>
          <AnimatedQRCode
            data={RemoteSignerService.encodePayload(request)}
            size={180}
            label="Signing request"
          />
          <ExchangeSteps steps={steps} />
        </>
      )}
      {!isScanning && !(isShowing && request) && (
        <ActivityIndicator size="large" color={primary} accessibilityLabel="Preparing QR code..." />
      )}
      <ButtonRow fitsLabels>
        {(isShowing || isScanning) && (
          <GlassButton variant="secondary" size="sm" label="Cancel" onPress={onCancel} fullWidth />
        )}
        {isScanning && (
          <GlassButton
            size="sm"
            label="Back to QR Code"
            onPress={() => controller.showRemoteSignerRequest()}
            fullWidth
          />
        )}
        {isShowing && (
          <GlassButton
            size="sm"
            icon="scan-outline"
            label="Scan Response"
            disabled={!request}
            onPress={() => controller.startRemoteSignerScan()}
            fullWidth
          />
        )}
      </ButtonRow>
    </>
  );
}

/** Ignores all other QR codes. */
async function handleScannedText(
  controller: TransactionAuthController,
  text: string,
  resumeScanning: () => void,
): Promise<void> {
  try {
    const payload = RemoteSignerService.decodePayload(text);
    if (RemoteSignerService.isResponse(payload)) {
      await controller.processRemoteSignerResponse(payload);
      return;
    }
    console.warn('Scanned data is not a valid remote signer response');
  } catch (error) {
    console.error('Failed to process remote signer response:', error);
  }
  resumeScanning();
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    message: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
