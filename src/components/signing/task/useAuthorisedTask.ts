/*
 * Keeps one task from the request to its report and derives the props of the dialog from it.
 * `authorise` stores the task, which opens the dialog, and the dialog's `onSuccess` runs it. While
 * it runs, the Ledger callbacks switch the dialog to the device's stages and make it stoppable.
 */
import { useRef, useState } from 'react';

import { handleBluetoothRefusal } from '@/components/ledger/bluetoothRefusal';
import type { LedgerField, LedgerStage } from '@/services/ledger/types';
import type { SigningCallbacks } from '@/services/transactions/types';
import { toError } from '@/utils/errors/errorCauses';

export interface AuthorisedTask<T = unknown> {
  title: string;
  message: string;
  details?: string;
  run: (pin: string | undefined, callbacks: SigningCallbacks) => Promise<T>;
  onDone(result: T): void;
  onFailed: (error: Error) => void;
}

/** Maps the stages of the Ledger service to those of the dialog. */
const stages: Record<LedgerStage['status'], string> = {
  searching: 'waiting_for_connection',
  connecting: 'waiting_for_connection',
  device_locked: 'waiting_for_connection',
  app_required: 'waiting_for_app',
  error: 'waiting',
};

export type Authorise = <T>(task: AuthorisedTask<T>) => void;

/** Runs a task after the user has authorised it by PIN or biometrics. Pass `modal` to a `UnifiedAuthModal`. */
export function useAuthorisedTask() {
  const [task, setTask] = useState<AuthorisedTask>();
  const [isProcessing, setIsProcessing] = useState(false);
  // Undefined unless a Ledger is being waited for. The Ledger view and `onStop` both depend on it.
  const [ledger, setLedger] = useState<{ stage: string; text?: string; fields?: LedgerField[] }>();
  const abortController = useRef<AbortController>(undefined);

  async function run(pin?: string): Promise<void> {
    if (!task) return;
    setIsProcessing(true);
    // An aborted signal stays aborted, so each run gets a new controller.
    const { signal } = (abortController.current = new AbortController());
    const callbacks: SigningCallbacks = {
      signal,
      // A service status of `error` becomes `waiting`, so the dialog shows general texts and no
      // failure while the task is still running.
      onLedgerStage: ({ status, text }) => setLedger({ stage: stages[status], text }),
      onLedgerPrompt: (_, fields) => setLedger({ stage: 'waiting_for_confirmation', fields }),
      onNetworkSubmit: () => setLedger(undefined), // it can't be cancelled any more
    };
    // Both outcomes return a function, which is called only after the state is cleared. If
    // `onDone` ran earlier and authorised a follow-up task, `setTask(undefined)` would wipe it
    // out. An aborted task reports no failure.
    const report = await task.run(pin, callbacks).then(
      (result) => () => task.onDone(result),
      (error) => () =>
        signal.aborted || handleBluetoothRefusal(error) || task.onFailed(toError(error)),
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
      details: task?.details,
      isProcessing,
      isLedgerFlow: ledger !== undefined,
      ledgerStatus: ledger?.stage,
      ledgerFields: ledger?.fields,
      onStop: ledger && (() => abortController.current?.abort()),
      onSuccess: run,
      // Only drops the task. One that is already running is stopped through `onStop`.
      onCancel: () => setTask(undefined),
    },
  };
}
