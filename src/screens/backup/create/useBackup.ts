import { useEffect, useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useStages } from '@/screens/backup/parts/useStages';
import { type BackupFileResult, BackupService } from '@/services/backup/BackupService';
import { BackupError } from '@/services/backup/format/BackupError';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountRecord } from '@/services/model/types';
import { mayHaveKey } from '@/services/keyLoss/describeKeyLoss';

/** From the password, by way of the PIN where there are keys, to the finished file. */
export function useBackup(accounts: AccountRecord[]) {
  const { stage, progress, enter } = useStages<'password' | 'pin' | 'working'>();
  const [result, setResult] = useState<BackupFileResult>();
  const heldPassword = useRef<string>(undefined);

  // Also one that an app left behind which ended on this screen
  useEffect(() => {
    void BackupService.cleanupTempFiles();
    return () => void BackupService.cleanupTempFiles();
  }, []);

  async function create(pin?: string): Promise<void> {
    const password = heldPassword.current;
    heldPassword.current = undefined;
    if (password === undefined) return;
    enter('working');
    try {
      setResult(await BackupService.createBackup(password, pin));
    } catch (error) {
      console.error('Backup failed:', error);
      showDialog(
        'Backup Failed',
        error instanceof BackupError ? error.message : 'Failed to create backup. Please try again.',
      );
    }
    enter(undefined);
  }

  const cancel = () => {
    heldPassword.current = undefined;
    enter(undefined);
  };
  useSecretScreen(() => {
    if (stage !== 'working') cancel();
  });

  return {
    stage,
    progress,
    result,
    start: () => enter('password'),
    cancel,
    async onPassword(password: string) {
      heldPassword.current = password;
      const hasKeys = (await Promise.all(accounts.map(mayHaveKey))).includes(true);
      const needsPin = hasKeys && (await AccountSecureStorage.hasPin().catch(() => true));
      if (heldPassword.current === undefined) return; // cancelled meanwhile
      if (needsPin) enter('pin');
      else await create();
    },
    onPin: (pin?: string) => void create(pin),
  };
}
