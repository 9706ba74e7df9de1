/*
 * Holds the state of a key import as a single step value and offers the actions that move it on.
 * The usual path is start, receive with the scanned text, confirm with the PIN, and then goTo
 * "complete", which closes the screen after a pause. The two slow actions go through runStep,
 * which shows a busy phase and turns a thrown error into the error step. The step handed out is
 * checked against the wallet's accounts on each render, so a confirmation code disappears as soon
 * as its key does.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';

import { useCloseScreen } from '@/components/shell/useCloseScreen';
import type { RouteParamList } from '@/navigation/routes';
import { AccountExistsError } from '@/services/model/errors';
import { createKeyConfirmation, importTransferredKey } from '@/services/signer/proofs/keyTransfer';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useAccountsWithKey, useWalletStore } from '@/stores/walletStore';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { toError } from '@/utils/errors/errorCauses';

type Account = Awaited<ReturnType<typeof importTransferredKey>>;

/**
 * Data exists only in the phases that carry it: a confirmation code can't be held without its
 * account, and neither outlives its phase.
 */
type Step =
  | { phase: 'disclaimer' | 'scanning' | 'importing' | 'signing' | 'complete' }
  | { phase: 'asking_for_pin'; account: Account }
  | { phase: 'displaying_confirmation'; account: Account; code: string }
  | { phase: 'error'; error: string };

const SUCCESS_DURATION_MS = 1500;

const KEY_DELETED =
  'The account was deleted from this phone. Import it again before the wallet deletes its own key.';

/** The wallet deletes its key when it scans the confirmation, so it must not be shown if the key is deleted here. */
const isKeyDeleted = (step: Step, accounts: readonly { address: string }[]): boolean =>
  step.phase === 'displaying_confirmation' &&
  !accounts.some(({ address }) => address === step.account.address);

/** Receives a key from a wallet phone, and confirms it only after it has been stored and read back. */
export function useKeyImport() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const close = useCloseScreen();
  // Lets the timer below call the latest close without listing it as a dependency, so a new close
  // function doesn't restart the pause.
  const leave = useEffectEvent(close);
  const { hasPin } = useAuth().authState;
  const [current, goTo] = useState<Step>({ phase: 'disclaimer' });
  const accounts = useAccountsWithKey();
  // Derived during render and not set by an effect, so there is no render in which the key is gone
  // but the code is still shown.
  const step: Step = isKeyDeleted(current, accounts)
    ? { phase: 'error', error: KEY_DELETED }
    : current;
  const fail = (error: string) => goTo({ phase: 'error', error });

  useEffect(() => {
    if (step.phase !== 'complete') return;
    const timer = setTimeout(() => leave(), SUCCESS_DURATION_MS);
    return () => clearTimeout(timer);
  }, [step.phase]);

  // The task returns the step that follows it. The yield between setting the busy phase and
  // starting the task gives React a chance to show the progress view before the work begins.
  async function runStep(phase: 'importing' | 'signing', task: () => Promise<Step>): Promise<void> {
    goTo({ phase });
    await yieldToEventLoop();
    try {
      goTo(await task());
    } catch (error) {
      // Advice follows the message after a blank line. The general text is used only when there is
      // neither advice nor a message.
      const { message } = toError(error);
      const advice = error instanceof AccountExistsError && error.advice;
      fail(advice ? `${message}\n\n${advice}` : message || 'Failed to import account');
    }
  }

  return {
    step,
    goTo,
    fail,
    leave: close,
    // Without a PIN the step stays at "disclaimer" while the setup screen is open, so the user
    // presses Start again on coming back.
    start() {
      // The key needs a PIN, which protects it and authorises its use
      if (hasPin) goTo({ phase: 'scanning' });
      else navigation.navigate('SecuritySetup', { returnsToCaller: true });
    },
    receive: (text: string) =>
      runStep('importing', async () => {
        const account = await importTransferredKey(text);
        // Must come before the confirmation: isKeyDeleted looks in the store, and an account
        // missing from it would count as deleted.
        await useWalletStore.getState().refresh();
        return { phase: 'asking_for_pin', account };
      }),
    async confirm(pin?: string) {
      // Ignores a call in any other phase; it also narrows the type, so that step.account can be
      // read.
      if (step.phase !== 'asking_for_pin') return;
      const { account } = step;
      await runStep('signing', async () => {
        const code = await createKeyConfirmation(account.address, pin);
        return { phase: 'displaying_confirmation', account, code };
      });
    },
  };
}
