/*
 * Leads a restore through its stages: a picked file opens the password stage, an accepted password
 * opens the confirmation, and confirming starts the work, after a question about the mode if the
 * modes differ. A successful restore ends in a dialog whose button restarts the app. The password
 * stays in a ref only from its check until the restore takes it. Cancelling and locking both
 * forget it and make the result of a running check void.
 */
import { getDocumentAsync } from 'expo-document-picker';
import { useRef, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { waitForSystemSheet } from '@/components/modals/AppModal';
import { showDialog } from '@/platform/dialogs/dialogs';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { useStages } from '@/screens/backup/parts/useStages';
import { deletePinOfReplacedWallet } from '@/services/accounts/pinSetup';
import { BACKUP_EXTENSION, BackupService, type CheckedFile } from '@/services/backup/BackupService';
import { BackupError } from '@/services/backup/format/BackupError';
import type { RestoreSummary } from '@/services/backup/restore/fullRestore';
import type { AppMode } from '@/services/signer/types';
import { isLocked } from '@/stores/auth/lockState';
import { useTheme } from '@/theme/useTheme';

interface SelectedFile {
  uri: string;
  name: string;
  /** Set once the file has been decrypted. */
  summary?: CheckedFile;
}

/**
 * Stores, services and screens still have the old wallet, its settings and its connections in memory. The restarted app
 * has nothing of them. It opens the security setup or, if keys were kept, asks for their PIN.
 */
async function openRestoredWallet(): Promise<void> {
  // The deletion comes before the restart and is awaited. If it fails, that is only logged, and
  // the app restarts all the same.
  await deletePinOfReplacedWallet().catch((error) =>
    console.warn('The restored wallet keeps the old PIN:', error),
  );
  await reloadApp();
}

/** The steps of a restore: the file, its password, the confirmation, and the replacement of the wallet. */
export function useRestore() {
  const { reloadTheme } = useTheme();
  const { stage, progress, goToStage } = useStages<'password' | 'confirmation' | 'working'>();
  const [file, setFile] = useState<SelectedFile>();
  const [passwordError, setPasswordError] = useState<string>();
  const [isChecking, setIsChecking] = useState(false);
  const passwordRef = useRef<string>(undefined);
  // Goes up with each cancel or lock. A check that starts at 0 and ends when this is 1 knows that
  // it is void, while a newer check that started at 1 still counts. A simple flag could not tell
  // the two apart once it was reset.
  const cancelCount = useRef(0);
  const { run } = useOneAtATime();

  async function selectFile(): Promise<void> {
    try {
      // The picker offers files of any type, so the extension has to be checked afterwards.
      const { assets } = await getDocumentAsync({ type: '*/*', copyToCacheDirectory: true });
      const picked = assets?.[0];
      // The user left the picker without a file. An earlier choice stays as it is.
      if (!picked) return;
      if (!picked.name.endsWith(BACKUP_EXTENSION)) {
        showDialog('Invalid File', 'Please select a valid Zun Wallet backup file (.zunbackup)');
        return;
      }
      waitForSystemSheet();
      // The new object has no summary, so nothing decrypted from an earlier file is shown for this
      // one.
      setFile({ uri: picked.uri, name: picked.name });
      goToStage('password');
    } catch (error) {
      console.error('Failed to pick a file:', error);
      showDialog('Error', 'Failed to select file. Please try again.');
    }
  }

  async function checkPassword(password: string): Promise<void> {
    if (!file) return;
    const countAtStart = cancelCount.current;
    const isCancelled = () => countAtStart !== cancelCount.current;
    setIsChecking(true);
    setPasswordError(undefined);
    try {
      const summary = await BackupService.validateBackupFile(file.uri, password);
      // Also skips the reset of the checking state below. The cancel has already done it, and by
      // now a newer check may be running.
      if (isCancelled()) return;
      setFile({ ...file, summary });
      passwordRef.current = password;
      goToStage('confirmation');
    } catch (error) {
      if (isCancelled()) return;
      // The stage stays at the password, so the user can try again with the same file.
      setPasswordError(describeValidationError(error));
    }
    setIsChecking(false);
  }

  function confirm(): void {
    const otherMode = file?.summary?.otherMode;
    // Cancel in the mode question calls nothing: the confirmation stays open and the password is
    // kept, so the user can confirm again.
    if (otherMode) askForMode(otherMode, restore);
    else void restore();
  }

  async function restore(mode?: AppMode): Promise<void> {
    const password = passwordRef.current;
    // Taken out of the ref before any work starts. A second call finds no password and returns, so
    // one confirmation can't start two restores.
    passwordRef.current = undefined;
    if (!file || password === undefined) return;
    goToStage('working');
    try {
      const summary = await BackupService.restoreBackup(file.uri, password, mode);
      await reloadTheme();
      // The restart hangs on this button, so the dialog can't be dismissed in another way.
      const ok = { text: 'OK', onPress: () => void openRestoredWallet() };
      showDialog('Restore Complete', describeResult(summary), [ok], { cancelable: false });
    } catch (error) {
      console.error('Restore failed:', error);
      showDialog(
        'Restore Failed',
        error instanceof BackupError
          ? error.message
          : 'Failed to restore backup. Please try again.',
      );
    }
    // Reached after success and failure alike, to close the progress modal.
    goToStage(undefined);
  }

  // Keeps the address and name of the file but drops its summary, so the content can be seen again
  // only after another password check.
  function forgetPassword(): void {
    cancelCount.current += 1;
    passwordRef.current = undefined;
    setPasswordError(undefined);
    setFile((chosen) => chosen && { ...chosen, summary: undefined });
    setIsChecking(false);
  }

  function cancel(): void {
    forgetPassword();
    setFile(undefined);
    goToStage(undefined);
  }

  // A running restore is left alone, as it has already taken the password. If the app isn't
  // locked, the whole attempt is cancelled.
  const canShowSecret = useSecretScreen(() => {
    if (stage === 'working') return;
    if (!isLocked()) return cancel();
    // The app also locks while the user looks for the file, which stays chosen
    forgetPassword();
    // The confirmation needs the summary and password that were just dropped, so the user has to
    // enter the password again.
    if (stage === 'confirmation') goToStage('password');
  });

  return {
    stage,
    /** Not while the app is locked, so that the form forgets what was typed. */
    needsPassword: stage === 'password' && canShowSecret,
    progress,
    file,
    passwordError,
    isChecking,
    selectFile: () => run(selectFile),
    checkPassword,
    confirm,
    cancel,
  };
}

/** The user decides about the mode, because a wallet goes online with its keys and a signer doesn't. */
function askForMode(otherMode: AppMode, choose: (mode: AppMode) => void): void {
  // The mode passed in is that of the backup, which differs from the mode of this phone.
  const origin =
    otherMode === 'signer'
      ? 'This backup is from a signer phone.'
      : 'This phone is a signer, and the backup is from a wallet.';
  showDialog(
    'Signer or Wallet?',
    `${origin}\n\nA signer keeps its keys offline. A wallet goes online with them.`,
    [
      { text: 'Use as Signer', onPress: () => choose('signer') },
      { text: 'Use as Wallet', onPress: () => choose('wallet') },
      { text: 'Cancel', style: 'cancel' },
    ],
  );
}

function describeValidationError(error: unknown): string {
  // Messages of backup errors are shown as they are, except for a failed integrity check, whose
  // text names both possible causes.
  if (!(error instanceof BackupError)) return 'Failed to validate backup file';
  return error.code === 'INTEGRITY_CHECK_FAILED'
    ? 'Incorrect password or corrupted file'
    : error.message;
}

function describeResult(summary: RestoreSummary): string {
  const ledgers = summary.ledgerAccountCount;
  const signers = summary.remoteSignerAccountCount;
  const counts = [
    `• ${summary.standardAccountCount} Standard account(s)`,
    `• ${summary.watchAccountCount} Watch account(s)`,
    `• ${summary.rekeyedAccountCount} Rekeyed account(s)`,
    `• ${ledgers} Ledger account(s)`,
    ...(signers > 0 ? [`• ${signers} Air-gapped account(s)`] : []),
    `• ${summary.friendsCount} Friend(s)`,
  ];
  // A paragraph whose condition fails is false and gets filtered out. With 0 Ledger accounts, for
  // example, the note about pairing disappears without leaving a blank gap.
  return [
    'Successfully restored:',
    counts.join('\n'),
    ledgers > 0 &&
      `Note: ${ledgers} Ledger account(s) will need to be re-paired with your device. ` +
        'To do so, add an account and choose "Connect Ledger".',
    signers > 0 &&
      `Note: ${signers} Air-gapped account(s) have their key only on the signer phone, which needs its own backup.`,
    summary.keptKeys.length > 0 &&
      `Keys that only this phone has are still here: ${summary.keptKeys.join(', ')}. Your PIN stays the same.`,
    !summary.settingsRestored &&
      'Your settings and friends could not be restored completely. Restore the backup again to get them back.',
  ]
    .filter(Boolean)
    .join('\n\n');
}
