import { useState } from 'react';

import { animation } from '@/theme/tokens';
import { toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';

export interface AuthorisedTask<T = unknown> {
  title: string;
  message: string;
  run: (pin?: string) => Promise<T>;
  onDone(result: T): void;
  onFailed: (error: Error) => void;
}

export type Authorise = <T>(task: AuthorisedTask<T>) => void;

/** Something that begins with the user's PIN, finger or face. `modal` is for the dialog that asks for it. */
export function useAuthorisedTask() {
  const [task, setTask] = useState<AuthorisedTask>();
  const [isProcessing, setIsProcessing] = useState(false);

  async function run(pin?: string): Promise<void> {
    if (!task) return;
    setIsProcessing(true);
    const report = await task.run(pin).then(
      (result) => () => task.onDone(result),
      (error) => () => task.onFailed(toError(error)),
    );
    setIsProcessing(false);
    setTask(undefined);
    // On iOS nothing opens while another dialog is still on its way out
    await wait(animation.duration.slow);
    report();
  }

  return {
    authorise: setTask as Authorise,
    isProcessing,
    modal: {
      visible: task !== undefined,
      title: task?.title,
      message: task?.message,
      isProcessing,
      onSuccess: run,
      onCancel: () => setTask(undefined),
    },
  };
}
