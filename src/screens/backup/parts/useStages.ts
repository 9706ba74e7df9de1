import { useEffect, useState } from 'react';

import { type BackupProgress, BackupService } from '@/services/backup/BackupService';

/** iOS does not open a modal while another one closes. */
const HAND_OVER = 300;

/** Which of a screen's modals is due, which one is shown, and what the backup service last reported. */
export function useStages<Stage extends string>() {
  const [stage, setStage] = useState<Stage>();
  const [open, setOpen] = useState<Stage>();
  const [progress, setProgress] = useState<BackupProgress>();

  useEffect(() => {
    BackupService.setProgressCallback(setProgress);
    return () => BackupService.clearProgressCallback();
  }, []);

  useEffect(() => {
    const timer = setTimeout(() => setOpen(stage), open ? HAND_OVER : 0);
    return () => clearTimeout(timer);
  }, [stage, open]);

  return {
    stage,
    shown: open === stage ? stage : undefined,
    progress,
    enter(next: Stage | undefined) {
      setProgress(undefined);
      setStage(next);
    },
  };
}
