import { useEffect, useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useStages } from '@/screens/backup/parts/useStages';
import { type BackupFileResult, BackupService } from '@/services/backup/BackupService';
import { BackupError } from '@/services/backup/format/BackupError';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountRecord } from '@/services/model/types';
import { mayHaveKey } from '@/services/keyLoss/describeKeyLoss';

/** The steps of a backup: the password, the PIN if there are keys, and the finished file. */
export function useBackup(accounts: AccountRecord[]) {
  const { stage, progress, goToStage } = useStages<'password' | 'pin' | 'working'>();
  const [result, setResult] = useState<BackupFileResult>();
  const passwordRef = useRef<string>(undefined);

  // Also when the screen opens, because the app may have been killed here earlier
  useEffect(() => {
    void BackupService.cleanupTempFiles();
    return () => void BackupService.cleanupTempFiles();
  }, []);

  async function create(pin?: string): Promise<void> {
    const password = passwordRef.current;
    passwordRef.current = undefined;
    if (password === undefined) return;
    goToStage('working');
    try {
      setResult(await BackupService.createBackup(password, pin));
    } catch (error) {
      console.error('Backup failed:', error);
      showDialog(
        'Backup Failed',
        error instanceof BackupError ? error.message : 'Failed to create backup. Please try again.',
      );
    }
    goToStage(undefined);
  }

  const cancel = () => {
    passwordRef.current = undefined;
    goToStage(undefined);
  };
  useSecretScreen(() => {
    if (stage !== 'working') cancel();
  });

  return {
    stage,
    progress,
    result,
    start: () => goToStage('password'),
    cancel,
    async onPassword(password: string) {
      passwordRef.current = password;
      const hasKeys = (await Promise.all(accounts.map(mayHaveKey))).includes(true);
      const needsPin = hasKeys && (await AccountSecureStorage.hasPin().catch(() => true));
      if (passwordRef.current === undefined) return; // cancelled in the meantime
      if (needsPin) goToStage('pin');
      else await create();
    },
    onPin: (pin?: string) => void create(pin),
  };
}
