import { create } from 'zustand';

/** The texts of the `WaitingForConfirmationModal`. */
export interface WaitingTexts {
  title?: string;
  message?: string;
  subMessage?: string;
}

/** What is being waited for, if anything. Shown by the `WaitingCard`. */
export const useWaitingCard = create<{ card?: { texts: WaitingTexts; stop: () => void } }>(
  () => ({}),
);

/**
 * Covers the screen while a transaction is submitted and confirmed. The signal is aborted if the user doesn't want to wait
 * any longer; the work then has to return what is known by then.
 */
export async function whileWaiting<T>(
  texts: WaitingTexts,
  work: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const controller = new AbortController();
  const card = { texts, stop: () => controller.abort() };
  useWaitingCard.setState({ card });
  try {
    return await work(controller.signal);
  } finally {
    if (useWaitingCard.getState().card === card) useWaitingCard.setState({ card: undefined });
  }
}
