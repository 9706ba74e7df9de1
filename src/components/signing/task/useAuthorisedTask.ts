import { useRef, useState } from 'react';

import type { LedgerStage } from '@/services/ledger/types';
import type { SigningCallbacks } from '@/services/transactions/types';
import { toError } from '@/utils/errors/errorCauses';

export interface AuthorisedTask<T = unknown> {
  title: string;
  message: string;
  run: (pin: string | undefined, callbacks: SigningCallbacks) => Promise<T>;
  onDone(result: T): void;
  onFailed: (error: Error) => void;
}

/** What the dialog calls a Ledger's stages. */
const stages: Record<LedgerStage['status'], string> = {
  searching: 'waiting_for_connection',
  connecting: 'waiting_for_connection',
  device_locked: 'waiting_for_connection',
  app_required: 'waiting_for_app',
  error: 'waiting',
};

export type Authorise = <T>(task: AuthorisedTask<T>) => void;

/** Something that begins with the user's PIN, finger or face. `modal` is for the dialog that asks for it. */
export function useAuthorisedTask() {
  const [task, setTask] = useState<AuthorisedTask>();
  const [isProcessing, setIsProcessing] = useState(false);
  const [ledger, setLedger] = useState<{ stage: string; text?: string }>();
  const stop = useRef<AbortController>(undefined);

  async function run(pin?: string): Promise<void> {
    if (!task) return;
    setIsProcessing(true);
    const { signal } = (stop.current = new AbortController());
    const callbacks: SigningCallbacks = {
      signal,
      onLedgerStage: ({ status, text }) => setLedger({ stage: stages[status], text }),
      onLedgerPrompt: () => setLedger({ stage: 'waiting_for_confirmation' }),
      onNetworkSubmit: () => setLedger(undefined), // there is no way back any more
    };
    const report = await task.run(pin, callbacks).then(
      (result) => () => task.onDone(result),
      (error) => () => signal.aborted || task.onFailed(toError(error)),
    );
    setLedger(undefined);
    setIsProcessing(false);
    setTask(undefined);
    report();
  }

  return {
    authorise: setTask as Authorise,
    isProcessing,
    modal: {
      visible: task !== undefined,
      title: task?.title,
      message: ledger?.text ?? task?.message,
      isProcessing,
      isLedgerFlow: ledger !== undefined,
      ledgerStatus: ledger?.stage,
      onStop: ledger && (() => stop.current?.abort()),
      onSuccess: run,
      onCancel: () => setTask(undefined),
    },
  };
}
