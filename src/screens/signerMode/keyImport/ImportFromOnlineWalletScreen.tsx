/*
 * Walks the user through moving a key from an online wallet to this device: instructions, scan,
 * import, PIN, confirmation code, done. The state machine lives in useKeyImport; the code here
 * draws the current step and passes taps, scans and the PIN back to it. The header and the PIN
 * dialog stay mounted around the steps and react to the phase. The confirmation code gets extra
 * care, with a warning and a delayed button, because closing it too early leaves the transfer
 * unfinished.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { InlineScanner } from '@/components/qr/InlineScanner';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { flowButton as button } from '@/components/airgap/FlowModal';
import { nameWithAddress } from '@/services/network/names/accountName';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { Failure, MovedAccount, type Point, Points, Success } from '@/components/airgap/stepParts';
import { useKeyImport } from './useKeyImport';

/**
 * Each entry pairs an icon name with its text, in the order in which the phases run.
 */
const points: Point[] = [
  ['scan-outline', 'Scan the QR code from your online wallet'],
  ['key-outline', 'Import the account with full signing capability'],
  ['qr-code-outline', 'Display a confirmation QR for the online wallet'],
];

/** Imports the key of an account from a wallet phone. */
export function ImportFromOnlineWalletScreen() {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // The single instance of the hook for this screen. It is spread into CurrentStep, so the header,
  // the dialog and the step view act on the same state.
  const keyImport = useKeyImport();
  const { step } = keyImport;
  const { phase } = step;
  // The header has no back button while a key is being imported or a confirmation signed, so that
  // work isn't left halfway through it. The PIN dialog is open in exactly one phase, and that
  // phase carries the account it names. Biometrics are turned off there, as the confirmation is to
  // be signed with a typed PIN, which the dialog hands to confirm.
  return (
    <Screen>
      <UniversalHeader
        title="Import from Wallet"
        showBackButton={phase !== 'importing' && phase !== 'signing'}
        onBackPress={keyImport.leave}
        showAccountSelector={false}
      />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
        <CurrentStep {...keyImport} />
      </ScrollView>
      <UnifiedAuthModal
        visible={phase === 'asking_for_pin'}
        title="Confirm the Import"
        message="Enter this device's PIN to sign the confirmation with the imported key"
        details={step.phase === 'asking_for_pin' ? nameWithAddress(step.account) : undefined}
        biometricEnabled={false}
        onSuccess={keyImport.confirm}
        onCancel={() => keyImport.goTo({ phase: 'disclaimer' })}
      />
    </Screen>
  );
}

/**
 * Chooses the view from the phase alone and covers each phase of the Step type. A phase added
 * there needs a case here, or it would render nothing.
 */
function CurrentStep({ step, goTo, ...keyImport }: ReturnType<typeof useKeyImport>): ReactNode {
  const styles = useThemedStyles(createStyles);
  // Replaces the whole step, so an old error or account is dropped along with its phase.
  const startOver = () => goTo({ phase: 'disclaimer' });
  // Leaves the screen altogether, whereas startOver stays on it and returns to the instructions.
  const cancel = button('Cancel', keyImport.leave, 'secondary');
  switch (step.phase) {
    case 'disclaimer':
      return (
        <>
          <AuthorisationProgress icon="airplane" title="Import from Online Wallet" />
          <Note icon="warning" color="warning">
            For maximum security, ensure this device is in airplane mode with Wi-Fi and Bluetooth
            disabled before proceeding.
          </Note>
          <Points heading="What will happen:" points={points} />
          <ButtonRow>{[cancel, button('Start Scanning', keyImport.start)]}</ButtonRow>
        </>
      );
    // The scanner is mounted in this phase alone. A scanned code moves the hook to "importing",
    // which unmounts it, so the same code isn't read again during the import.
    case 'scanning':
      return (
        <>
          <InlineScanner
            instructionsText="Scan the private key QR code from your online wallet"
            onScan={keyImport.receive}
            onError={keyImport.fail}
          />
          {button('Back', startOver, 'secondary')}
        </>
      );
    case 'importing':
      return <AuthorisationProgress title="Importing account..." />;
    // Both phases share one view: it lies behind the PIN dialog first and simply remains when the
    // dialog closes and signing begins.
    case 'asking_for_pin':
    case 'signing':
      return <AuthorisationProgress title="Signing verification transaction..." />;
    // The key is already stored here, but the online wallet still has its own copy until it scans
    // this code. Done is the only button, and it moves to "complete", after which the code can't
    // be shown again without another import.
    case 'displaying_confirmation':
      return (
        <>
          <Note isLive icon="checkmark-circle" color="primary">
            Account imported successfully!
          </Note>
          <MovedAccount title="Imported Account" account={step.account} />
          <Text style={styles.text}>
            Show this QR code to your online wallet to complete the transfer:
          </Text>
          <AnimatedQRCode data={step.code} size={200} label="Confirmation code" />
          <Note icon="warning" color="warning">
            Do not tap Done until you have scanned this QR code with your online wallet
          </Note>
          <DoneButton onPress={() => goTo({ phase: 'complete' })} />
        </>
      );
    // Needs no button, as the hook closes the screen by itself shortly after this phase begins.
    case 'complete':
      return (
        <Success title="Import Complete" message="This account is now available for signing." />
      );
    // Try Again returns to the instructions and not straight to the scanner, so the PIN check in
    // start runs again.
    case 'error':
      return (
        <>
          <Failure title="Import Failed" error={step.error} />
          <ButtonRow>{[cancel, button('Try Again', startOver)]}</ButtonRow>
        </>
      );
  }
}

/** Enabled only after some seconds, so that the user doesn't close the code before the wallet has scanned it. */
function DoneButton({ onPress }: { onPress: () => void }) {
  // Counts from the moment the button mounts, which is when the confirmation code appears.
  const [seconds, setSeconds] = useState(5);
  // Each value sets one timer for the next: 5, 4, 3, 2, 1, 0, so the button is enabled after about
  // five seconds. At 0 no timer is set, and the cleanup cancels a pending one if the button
  // unmounts.
  useEffect(() => {
    if (seconds === 0) return;
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000);
    return () => clearTimeout(timer);
  }, [seconds]);
  const label = seconds > 0 ? `Done (${seconds}s)` : 'Done';
  return <GlassButton size="lg" fullWidth label={label} disabled={seconds > 0} onPress={onPress} />;
}

/**
 * With flexGrow: 1 a short step is centred in the full height, while a longer one can still grow
 * and scroll.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { flexGrow: 1, justifyContent: 'center', gap: spacing.md, padding: spacing.md },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
