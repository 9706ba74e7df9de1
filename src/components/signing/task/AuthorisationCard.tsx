import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { CardBadge } from '@/components/signing/card/CardBadge';
import { PinDots } from '@/components/pin/PinDots';
import { PinPad } from '@/components/pin/PinPad';
import { MAX_PIN_ATTEMPTS } from '@/services/keyStore/pin/PinAttempts';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { getLedgerStatusMessage, type LedgerStage, processingTexts } from './authorisationTexts';
import { ModalCard } from '@/components/signing/card/ModalCard';
import { useAuthorisation } from './useAuthorisation';

export interface AuthorisationCardProps {
  offersBiometrics: boolean;
  /**
   * With the PIN after a PIN, without one after a finger or face. Nothing else can be started until a promise
   * that it gives is settled.
   */
  onSuccess: (pin?: string) => void | Promise<void>;
  onCancel: () => void;
  title?: string;
  message?: string;
  /** Chooses what the system's prompt for a finger or face says. */
  purpose?: string;
  /** The opener is at work and can't be stopped. */
  isProcessing?: boolean;
  isLedgerFlow?: boolean;
  ledgerStatus?: LedgerStage;
  ledgerDevice?: { name: string; connected: boolean } | null;
  onLedgerRetry?: () => void;
  /** While the opener's work can still be given up: a device may never answer. */
  onStop?: () => void;
}

export function AuthorisationCard({
  offersBiometrics,
  onSuccess,
  onCancel,
  title = 'Authentication Required',
  message = 'Please authenticate to continue',
  purpose = 'sign_transaction',
  isProcessing = false,
  isLedgerFlow = false,
  ledgerStatus = 'searching',
  ledgerDevice,
  onLedgerRetry,
  onStop,
}: AuthorisationCardProps) {
  const styles = useThemedStyles(createStyles);
  const [keypadHeight, setKeypadHeight] = useState<number>();
  const { entry, isRecognised, isAuthorised, confirm } = useAuthorisation({
    purpose,
    offersBiometrics,
    onSuccess,
  });
  const { wrongPins, isLockedOut, recognise } = entry;

  const isAtWork = isProcessing || isAuthorised;
  const isChecking = entry.isChecking || entry.isPrompting;
  const isLedgerLost = isProcessing && isLedgerFlow && ledgerStatus === 'error';
  const canCancel = !isAtWork && !isChecking;

  function progress() {
    if (isAtWork && isLedgerFlow) {
      const texts = getLedgerStatusMessage(ledgerStatus);
      return <AuthorisationProgress {...texts} isFailure={isLedgerLost} device={ledgerDevice} />;
    }
    if (isAtWork) return <AuthorisationProgress {...processingTexts} icon={undefined} />;
    if (isChecking) return <AuthorisationProgress title="Authenticating..." />;
    return (
      <AuthorisationProgress
        icon="checkmark-circle"
        title="Authentication Successful"
        message={'Tap "Confirm" to proceed with the transaction'}
      />
    );
  }

  const footer = (
    <>
      {!isAtWork && !isChecking && !isRecognised ? (
        <View
          style={styles.keypad}
          onLayout={({ nativeEvent }) => setKeypadHeight(nativeEvent.layout.height)}
        >
          <PinDots filled={entry.length} />
          {recognise && !isLockedOut && (
            <GlassButton
              variant="secondary"
              size="sm"
              icon="finger-print"
              label="Use Biometric"
              onPress={recognise}
            />
          )}
          <PinPad
            onDigit={entry.enterDigit}
            onBackspace={entry.eraseDigit}
            disabled={isLockedOut}
          />
          {isLockedOut && (
            <Text accessibilityLiveRegion="polite" style={[styles.text, styles.warning]}>
              Authentication temporarily locked due to too many failed attempts
            </Text>
          )}
        </View>
      ) : (
        // As high as the keypad, so that the card does not jump while a PIN is checked
        <View style={[styles.progress, { minHeight: keypadHeight }]}>{progress()}</View>
      )}

      {isAtWork && !isLedgerLost && !onStop ? (
        <Text style={[styles.text, styles.wait]}>
          {isLedgerFlow ? 'Waiting for Ledger...' : 'Please wait...'}
        </Text>
      ) : (
        <ButtonRow>
          <GlassButton
            variant="secondary"
            label="Cancel"
            disabled={!canCancel && !isLedgerLost && !onStop}
            onPress={onStop ?? onCancel}
            fullWidth
          />
          {isLedgerLost && (
            <GlassButton
              label="Try Again"
              disabled={!onLedgerRetry}
              onPress={() => onLedgerRetry?.()}
              fullWidth
            />
          )}
          {isRecognised && !isAtWork && <GlassButton label="Confirm" onPress={confirm} fullWidth />}
        </ButtonRow>
      )}
      {wrongPins > 0 && (
        <Text accessibilityLiveRegion="polite" style={[styles.text, styles.warning]}>
          {`Failed attempts: ${wrongPins}/${MAX_PIN_ATTEMPTS}`}
        </Text>
      )}
    </>
  );
  return (
    <ModalCard onRequestClose={onStop ?? (() => canCancel && onCancel())} footer={footer}>
      <CardBadge icon="shield-checkmark" />
      <View style={styles.heading}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.text}>{message}</Text>
      </View>
    </ModalCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { alignItems: 'center', gap: spacing.xs },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    warning: { color: colors.error },
    keypad: { width: '100%', alignItems: 'center', gap: spacing.md },
    progress: { width: '100%', justifyContent: 'center' },
    wait: { lineHeight: 48 }, // as high as the buttons
  });
