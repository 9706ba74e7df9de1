import { useEffect, useState } from 'react';

import { type BackupProgress, BackupService } from '@/services/backup/BackupService';

/** The stage that a screen is in, which decides which modal is open, and the progress of the backup service. */
export function useStages<Stage extends string>() {
  const [stage, setStage] = useState<Stage>();
  const [progress, setProgress] = useState<BackupProgress>();

  useEffect(() => {
    BackupService.setProgressCallback(setProgress);
    return () => BackupService.clearProgressCallback();
  }, []);

  return {
    stage,
    progress,
    goToStage(next: Stage | undefined) {
      setProgress(undefined);
      setStage(next);
    },
  };
}
