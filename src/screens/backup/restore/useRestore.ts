import { getDocumentAsync } from 'expo-document-picker';
import { useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { useStages } from '@/screens/backup/parts/useStages';
import { BACKUP_EXTENSION, BackupService, type CheckedFile } from '@/services/backup/BackupService';
import { BackupError } from '@/services/backup/format/BackupError';
import type { RestoreSummary } from '@/services/backup/restore/fullRestore';
import type { AppMode } from '@/services/signer/types';
import { useTheme } from '@/theme/useTheme';

interface ChosenFile {
  uri: string;
  name: string;
  /** Once the password has opened it. */
  summary?: CheckedFile;
}

/** From the choice of a file, by way of its password and a confirmation, to the replaced wallet. */
export function useRestore(onRestored: () => void) {
  const { reloadTheme } = useTheme();
  const { stage, progress, enter } = useStages<'password' | 'confirmation' | 'working'>();
  const [file, setFile] = useState<ChosenFile>();
  const [passwordError, setPasswordError] = useState<string>();
  const [isChecking, setIsChecking] = useState(false);
  const heldPassword = useRef<string>(undefined);
  const cancelled = useRef(0);

  async function pick(): Promise<void> {
    try {
      const { assets } = await getDocumentAsync({ type: '*/*', copyToCacheDirectory: true });
      const picked = assets?.[0];
      if (!picked) return;
      if (!picked.name.endsWith(BACKUP_EXTENSION)) {
        showDialog('Invalid File', 'Please select a valid Zun Wallet backup file (.zunbackup)');
        return;
      }
      setFile({ uri: picked.uri, name: picked.name });
      setPasswordError(undefined);
      enter('password');
    } catch (error) {
      console.error('Failed to pick a file:', error);
      showDialog('Error', 'Failed to select file. Please try again.');
    }
  }

  async function checkPassword(password: string): Promise<void> {
    if (!file) return;
    const { current } = cancelled;
    setIsChecking(true);
    setPasswordError(undefined);
    try {
      const summary = await BackupService.validateBackupFile(file.uri, password);
      if (current === cancelled.current) {
        setFile({ ...file, summary });
        heldPassword.current = password;
        enter('confirmation');
      }
    } catch (error) {
      setPasswordError(refusalOf(error));
    }
    setIsChecking(false);
  }

  function confirm(): void {
    const otherMode = file?.summary?.otherMode;
    if (otherMode) askForMode(otherMode, restore);
    else void restore();
  }

  async function restore(mode?: AppMode): Promise<void> {
    const password = heldPassword.current;
    heldPassword.current = undefined;
    if (!file || password === undefined) return;
    enter('working');
    try {
      const summary = await BackupService.restoreBackup(file.uri, password, mode);
      await reloadTheme();
      // The screens beneath still show the old wallet: the set-up is the only way on. With a key that stayed,
      // its PIN did too, and a new start asks for that
      const goOn = summary.keptKeys.length > 0 ? () => void reloadApp() : onRestored;
      showDialog('Restore Complete', outcomeOf(summary), [{ text: 'OK', onPress: goOn }], {
        cancelable: false,
      });
    } catch (error) {
      console.error('Restore failed:', error);
      showDialog(
        'Restore Failed',
        error instanceof BackupError
          ? error.message
          : 'Failed to restore backup. Please try again.',
      );
    }
    enter(undefined);
  }

  function cancel(): void {
    cancelled.current += 1;
    heldPassword.current = undefined;
    setFile(undefined);
    enter(undefined);
  }

  useSecretScreen(() => {
    if (stage !== 'working') cancel();
  });

  return {
    stage,
    progress,
    file,
    passwordError,
    isChecking,
    pick,
    checkPassword,
    confirm,
    cancel,
  };
}

/** Nobody turns an offline phone with its keys into one that goes online, or the other way round, by the way. */
function askForMode(otherMode: AppMode, choose: (mode: AppMode) => void): void {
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

function refusalOf(error: unknown): string {
  if (!(error instanceof BackupError)) return 'Failed to validate backup file';
  return error.code === 'INTEGRITY_CHECK_FAILED'
    ? 'Incorrect password or corrupted file'
    : error.message;
}

function outcomeOf(summary: RestoreSummary): string {
  const ledgers = summary.ledgerAccountCount;
  const signers = summary.remoteSignerAccountCount;
  const counts = [
    `• ${summary.standardAccountCount} Standard account(s)`,
    `• ${summary.watchAccountCount} Watch account(s)`,
    `• ${summary.rekeyedAccountCount} Rekeyed account(s)`,
    `• ${ledgers} Ledger account(s)`,
    ...(signers > 0 ? [`• ${signers} Signer account(s)`] : []),
    `• ${summary.friendsCount} Friend(s)`,
  ];
  return [
    'Successfully restored:',
    counts.join('\n'),
    ledgers > 0 &&
      `Note: ${ledgers} Ledger account(s) will need to be re-paired with your device. ` +
        'To do so, add an account and choose "Connect Ledger".',
    summary.keptKeys.length > 0 &&
      `Keys that only this phone has are still here: ${summary.keptKeys.join(', ')}. Your PIN stays the same.`,
    !summary.settingsRestored &&
      'Your settings and friends could not be restored completely. Restore the backup again to get them back.',
  ]
    .filter(Boolean)
    .join('\n\n');
}
