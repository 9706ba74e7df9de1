import { useRef, useState } from 'react';

import type { LedgerWait, LedgerWatch } from '@/services/transactions/holdings/holdingSigner';
import { animation } from '@/theme/tokens';
import { toError } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';

export interface AuthorisedTask<T = unknown> {
  title: string;
  message: string;
  run: (pin: string | undefined, watch: LedgerWatch) => Promise<T>;
  onDone(result: T): void;
  onFailed: (error: Error) => void;
}

export type Authorise = <T>(task: AuthorisedTask<T>) => void;

/** Something that begins with the user's PIN, finger or face. `modal` is for the dialog that asks for it. */
export function useAuthorisedTask() {
  const [task, setTask] = useState<AuthorisedTask>();
  const [isProcessing, setIsProcessing] = useState(false);
  const [ledgerWait, setLedgerWait] = useState<LedgerWait>();
  const stop = useRef<AbortController>(undefined);

  async function run(pin?: string): Promise<void> {
    if (!task) return;
    setIsProcessing(true);
    const { signal } = (stop.current = new AbortController());
    const report = await task.run(pin, { signal, onWait: setLedgerWait }).then(
      (result) => () => task.onDone(result),
      (error) => () => signal.aborted || task.onFailed(toError(error)),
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
      isLedgerFlow: ledgerWait !== undefined,
      ledgerStatus: ledgerWait,
      onStop: ledgerWait && (() => stop.current?.abort()),
      onSuccess: run,
      onCancel: () => setTask(undefined),
    },
  };
}
