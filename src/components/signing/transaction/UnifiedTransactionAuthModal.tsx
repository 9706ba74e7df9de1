import { StyleSheet, Text, View } from 'react-native';

import type { AccountRecord } from '@/services/model/types';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { NamedAccount } from '@/components/accounts/NamedAccount';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { lazyComponent } from '@/components/ui/lazyComponent';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { LedgerProgress } from './LedgerProgress';
import { KEYPAD_SHEET_HEIGHT, ModalCard } from '@/components/signing/card/ModalCard';
import { PinSheet, PinSheetKeys } from './PinSheet';
import { SigningProgress } from './SigningProgress';
import { useIsSlow } from '@/components/signing/card/useIsSlow';
import { type SigningFlowProps, useSigningFlow } from './useSigningFlow';

export interface UnifiedTransactionAuthModalProps extends SigningFlowProps {
  visible: boolean;
  title?: string;
  message?: string;
}

/** Loaded on demand: no other way to sign needs the camera and the QR code decoder. */
const RemoteSignerExchange = lazyComponent(
  'RemoteSignerExchange',
  () => import('./RemoteSignerExchange'),
  { Fallback: () => <AuthorisationProgress title="Remote Signer" /> },
);

/** The dialog for signing a request, from authentication to the outcome, wherever the key is. */
export const UnifiedTransactionAuthModal = ({
  visible,
  ...flow
}: UnifiedTransactionAuthModalProps) => (visible ? <SigningModal {...flow} /> : null);

function SigningModal({
  title = 'Transaction Authentication',
  message = 'Authenticate to complete this transaction',
  ...props
}: Omit<UnifiedTransactionAuthModalProps, 'visible'>) {
  const { state, isRejected, isWrongCode, cancel, entry } = useSigningFlow(props);
  const { state: phase, requiresPin } = state;
  const account = props.request?.account;
  const isSlow = useIsSlow(phase);
  const asksForPin = phase === 'authenticating' && requiresPin;
  const isWaitingForLedger =
    state.isLedgerFlow && (phase === 'authenticating' || phase === 'signing');
  // A device or a node may never respond, so the user can cancel until the transaction is submitted
  const canCancel =
    isWaitingForLedger ||
    !['signing', 'processing', 'completed'].includes(phase) ||
    (phase === 'signing' && isSlow);
  if (state.isRemoteSignerFlow && phase === 'signing') {
    return (
      <ModalCard onRequestClose={() => {}}>
        <RemoteSignerExchange controller={props.controller} state={state} onCancel={cancel} />
      </ModalCard>
    );
  }
  return (
    <ModalCard
      atBottom={asksForPin}
      onRequestClose={() => canCancel && cancel()}
      footer={
        asksForPin ? (
          <PinSheetKeys entry={entry} problem={state.ledgerError} />
        ) : (
          canCancel && (
            <GlassButton
              variant="secondary"
              label={isRejected || isWrongCode ? 'Close' : 'Cancel'}
              fullWidth
              onPress={cancel}
            />
          )
        )
      }
    >
      {asksForPin ? (
        <PinSheet message={message} account={account} onCancel={cancel} />
      ) : (
        <>
          <Heading title={title} message={message} account={account} />
          {isWaitingForLedger ? (
            <LedgerProgress
              state={state}
              onRetry={() => props.controller.retryLedgerConnection()}
            />
          ) : (
            <SigningProgress state={state} isSlow={isSlow} />
          )}
          {phase === 'processing' && isSlow && (
            <GlassButton
              variant="secondary"
              label="Stop Waiting"
              fullWidth
              onPress={() => props.controller.stopWaiting()}
            />
          )}
        </>
      )}
    </ModalCard>
  );
}

interface HeadingProps {
  title: string;
  message: string;
  account?: AccountRecord;
}

function Heading({ title, message, account }: HeadingProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const isLow = useIsLowScreen(KEYPAD_SHEET_HEIGHT);
  return (
    <View style={styles.heading}>
      {!isLow && <Icon name="shield-checkmark" size={28} color={primary} />}
      <Text accessibilityRole="header" maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.title}>
        {title}
      </Text>
      {account && <NamedAccount account={account} />}
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.message}>
        {message}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    // At full width, because an address is one long word that wraps only at the edge
    heading: { alignSelf: 'stretch', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    message: {
      ...typography.bodySmall,
      alignSelf: 'stretch',
      textAlign: 'center',
      color: colors.textSecondary,
    },
  });
