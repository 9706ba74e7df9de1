import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import type { LedgerField } from '@/services/ledger/types';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { CardBadge } from '@/components/signing/card/CardBadge';
import { LedgerFields } from '@/components/signing/card/LedgerFields';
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
   * Called with the PIN, or without one after biometrics. If it returns a promise, the dialog waits for it before
   * anything else can be started.
   */
  onSuccess: (pin?: string) => void | Promise<void>;
  onCancel: () => void;
  title?: string;
  message?: string;
  /** What the key is used for, or what the action costs. */
  details?: string;
  /** Selects the text of the system's biometric prompt. */
  purpose?: string;
  /** The authorised action is running and can't be cancelled. */
  isProcessing?: boolean;
  isLedgerFlow?: boolean;
  ledgerStatus?: LedgerStage;
  ledgerDevice?: { name: string; connected: boolean } | null;
  /** What the Ledger shows while it waits for the user's confirmation. */
  ledgerFields?: readonly LedgerField[];
  onLedgerRetry?: () => void;
  /** Set it while the action can still be cancelled: a device may never respond. */
  onStop?: () => void;
}

export function AuthorisationCard({
  offersBiometrics,
  onSuccess,
  onCancel,
  title = 'Authentication Required',
  message = 'Please authenticate to continue',
  details,
  purpose = 'sign_transaction',
  isProcessing = false,
  isLedgerFlow = false,
  ledgerStatus = 'searching',
  ledgerDevice,
  ledgerFields = [],
  onLedgerRetry,
  onStop,
}: AuthorisationCardProps) {
  const styles = useThemedStyles(createStyles);
  const [keypadHeight, setKeypadHeight] = useState<number>();
  const { entry, hasPassedBiometrics, isAuthorised, confirm } = useAuthorisation({
    purpose,
    offersBiometrics,
    onSuccess,
  });
  const { wrongPins, isLockedOut, promptBiometrics } = entry;

  const isWorking = isProcessing || isAuthorised;
  const isUsingLedger = isWorking && isLedgerFlow;
  const hasLedgerFailed = isProcessing && isLedgerFlow && ledgerStatus === 'error';
  // Also while the system's biometric prompt is open, as the phone may never answer it
  const isWaitingForUser = !isWorking && !entry.isChecking;

  function progress() {
    if (isUsingLedger) {
      const texts = getLedgerStatusMessage(ledgerStatus);
      return (
        <>
          <Text style={styles.text}>{message}</Text>
          <AuthorisationProgress {...texts} isFailure={hasLedgerFailed} device={ledgerDevice} />
          <LedgerFields fields={ledgerFields} />
        </>
      );
    }
    if (isWorking) return <AuthorisationProgress {...processingTexts} icon={undefined} />;
    if (entry.isChecking) return <AuthorisationProgress title="Authenticating..." />;
    return (
      <AuthorisationProgress
        icon="checkmark-circle"
        title="Authentication Successful"
        message={'Tap "Confirm" to proceed with the transaction'}
      />
    );
  }

  const progressView = (
    // The height of the keypad, so that the card doesn't jump while a PIN is checked
    <View style={[styles.progress, { minHeight: keypadHeight }]}>{progress()}</View>
  );
  const footer = (
    <>
      {isWaitingForUser && !hasPassedBiometrics ? (
        <View
          style={styles.keypad}
          onLayout={({ nativeEvent }) => setKeypadHeight(nativeEvent.layout.height)}
        >
          <PinDots filled={entry.length} />
          {promptBiometrics && !isLockedOut && (
            <GlassButton
              variant="secondary"
              size="sm"
              icon="finger-print"
              label="Use Biometric"
              disabled={entry.isPrompting}
              onPress={promptBiometrics}
            />
          )}
          <PinPad
            onDigit={entry.enterDigit}
            onBackspace={entry.eraseDigit}
            disabled={isLockedOut}
          />
          {isLockedOut && (
            <LiveText style={[styles.text, styles.warning]}>
              Authentication temporarily locked due to too many failed attempts
            </LiveText>
          )}
        </View>
      ) : (
        !isUsingLedger && progressView
      )}

      {isWorking && !hasLedgerFailed && !onStop ? (
        <Text style={[styles.text, styles.wait]}>
          {isLedgerFlow ? 'Waiting for Ledger...' : 'Please wait...'}
        </Text>
      ) : (
        <ButtonRow>
          <GlassButton
            variant="secondary"
            label="Cancel"
            disabled={!isWaitingForUser && !hasLedgerFailed && !onStop}
            onPress={onStop ?? onCancel}
            fullWidth
          />
          {hasLedgerFailed && (
            <GlassButton
              label="Try Again"
              disabled={!onLedgerRetry}
              onPress={() => onLedgerRetry?.()}
              fullWidth
            />
          )}
          {isWaitingForUser && hasPassedBiometrics && (
            <GlassButton label="Confirm" onPress={confirm} fullWidth />
          )}
        </ButtonRow>
      )}
      {wrongPins > 0 && (
        <LiveText style={[styles.text, styles.warning]}>
          {`Failed attempts: ${wrongPins}/${MAX_PIN_ATTEMPTS}`}
        </LiveText>
      )}
    </>
  );
  return (
    <ModalCard onRequestClose={onStop ?? (() => isWaitingForUser && onCancel())} footer={footer}>
      <CardBadge icon="shield-checkmark" />
      <View style={styles.heading}>
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={styles.title}
        >
          {title}
        </Text>
        {/* What the Ledger needs can be long. On small screens it only fits into the keypad's place */}
        {!isUsingLedger && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
            {message}
          </Text>
        )}
        {details && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.details}>
            {details}
          </Text>
        )}
      </View>
      {/* Scrolls, as what the Ledger shows can be longer than the screen */}
      {isUsingLedger && progressView}
    </ModalCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { alignItems: 'center', gap: spacing.xs },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    details: { ...typography.bodySmall, textAlign: 'center', color: colors.text },
    warning: { color: colors.error },
    keypad: { width: '100%', alignItems: 'center', gap: spacing.md },
    progress: { width: '100%', justifyContent: 'center' },
    wait: { lineHeight: 48 }, // the height of the buttons
  });
