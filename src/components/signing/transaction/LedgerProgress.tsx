/*
 * Turns the state of a Ledger signing into a title, a message and the controls that fit it. The
 * status picks a default text, which a failure, a connection problem or the current signing step
 * can replace. During confirmation the step and the fields to compare are added below, and after
 * an error a button to try again. It keeps no state of its own, so what is shown follows from
 * `state` and the height of the screen.
 */
import { StyleSheet, Text, View } from 'react-native';

import type { LedgerStatus, TransactionAuthState } from '@/services/authorisation/authState';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AppSettingsButton } from '@/components/ui/buttons/AppSettingsButton';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { IconName } from '@/components/ui/Icon';
import { explainBluetoothRefusal } from '@/components/ledger/bluetoothRefusal';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { LedgerFields } from '@/components/signing/card/LedgerFields';
import { KEYPAD_SHEET_HEIGHT } from '@/components/signing/card/ModalCard';

/**
 * The `Record` type makes the compiler ask for a text for each new status. The entry for `error`
 * is used only if neither a refusal nor `ledgerError` explains the failure, which is why it reads
 * like an attempt that is still going on.
 */
const texts: Record<LedgerStatus, { icon: IconName; title: string; message: string }> = {
  idle: {
    icon: 'hardware-chip',
    title: 'Initializing Ledger',
    message: 'Preparing Ledger connection...',
  },
  searching: {
    icon: 'search',
    title: 'Searching for Ledger',
    message: 'Looking for your Ledger device. Please unlock it and open the Algorand app...',
  },
  connecting: {
    icon: 'link',
    title: 'Connecting to Ledger',
    message:
      'Connecting to your Ledger device. Please ensure it is unlocked and the Algorand app is open.',
  },
  device_locked: {
    icon: 'lock-closed',
    title: 'Unlock Ledger',
    message: 'Please unlock your Ledger device to continue.',
  },
  app_required: {
    icon: 'apps',
    title: 'Open Algorand App',
    message: 'Please open the Algorand application on your Ledger device.',
  },
  ready: {
    icon: 'checkmark-circle',
    title: 'Ledger Ready',
    message: 'Your Ledger device is ready. Preparing transaction...',
  },
  waiting_confirmation: {
    icon: 'checkmark-circle',
    title: 'Confirm on Ledger',
    message: 'Please review and approve the transaction on your Ledger device.',
  },
  error: {
    icon: 'link',
    title: 'Connecting to Ledger',
    message:
      'Trying to connect to your Ledger device. Please ensure it is connected, unlocked, and the Algorand app is open.',
  },
};

/** Shows the progress of signing on a Ledger, and what the user has to do on the device. */
export function LedgerProgress({
  state,
  onRetry,
}: {
  /**
   * Besides the status, the error in `result` is read, as it tells a refused Bluetooth permission
   * from other failures.
   */
  state: TransactionAuthState;
  /**
   * Called by "Try Again", which is shown only in the `error` status.
   */
  onRetry: () => void;
}) {
  const styles = useThemedStyles(createStyles);
  const { ledgerStatus, ledgerDevice, ledgerError, signingProgress } = state;
  // `false` in any other status, so an error left over in `result` can't bring up the settings
  // button.
  const refusal = ledgerStatus === 'error' && explainBluetoothRefusal(state.result?.error);
  // A refusal comes before `ledgerError`, because its text goes with the settings button shown
  // below.
  const failure = refusal || (ledgerStatus === 'error' && ledgerError);
  // The cause may also be the network, so the title stays general
  const { icon, title, message } = failure
    ? { icon: 'alert-circle' as const, title: 'Not Signed Yet', message: failure }
    : texts[ledgerStatus];
  // No icon is passed on in these two statuses, even though `texts` has one for them.
  const isConnecting = ledgerStatus === 'searching' || ledgerStatus === 'connecting';
  // While connecting, an error is not final: it replaces the message, but the title stays
  // "Connecting to Ledger" and nothing is marked as failed.
  const problem = ledgerStatus === 'connecting' ? ledgerError : null;
  // Progress counts only while the device waits for a confirmation. In other statuses it is
  // ignored, even if `state` still holds it.
  const step = ledgerStatus === 'waiting_confirmation' ? signingProgress : null;
  // What the user compares with the device, or can do about a failure, should be in sight
  const isDense = useIsLowScreen(KEYPAD_SHEET_HEIGHT) && (!!step || !!failure);
  // The message of the step wins over a connection problem, and that over the default text. With a
  // step the device is left out, which saves room for the fields, and with a refusal as well.
  return (
    <>
      <AuthorisationProgress
        isDense={isDense}
        icon={isConnecting ? undefined : icon}
        title={title}
        message={step?.message ?? problem ?? message}
        isFailure={ledgerStatus === 'error'}
        isSuccess={ledgerStatus === 'ready'}
        device={step || refusal ? undefined : ledgerDevice}
      />
      {step && (
        <View style={[styles.step, isDense && styles.dense]}>
          <Text style={styles.stepText}>
            Step {step.currentStep} of {step.totalSteps}
          </Text>
        </View>
      )}
      {step && <LedgerFields fields={state.ledgerFields} />}
      {refusal && <AppSettingsButton />}
      {ledgerStatus === 'error' && <GlassButton label="Try Again" fullWidth onPress={onRetry} />}
    </>
  );
}

/**
 * `dense` follows `step` in the style array, so its padding of 0 wins on low screens.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    step: {
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    dense: { paddingVertical: 0 },
    stepText: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
  });
