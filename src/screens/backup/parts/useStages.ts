import { useEffect, useState } from 'react';

import { type BackupProgress, BackupService } from '@/services/backup/BackupService';

/** Which of a screen's modals is open, and what the backup service last reported. */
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
    enter(next: Stage | undefined) {
      setProgress(undefined);
      setStage(next);
    },
  };
}
