import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { AccountExistsError } from '@/services/model/errors';
import { confirmKey, receiveKey } from '@/services/signer/proofs/keyTransfer';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useAccountsWithKey, useWalletStore } from '@/stores/walletStore';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { toError } from '@/utils/errors/errorCauses';

type Account = Awaited<ReturnType<typeof receiveKey>>;

type Step =
  | { phase: 'disclaimer' | 'scanning' | 'importing' | 'signing' | 'complete' }
  | { phase: 'asking_for_pin'; account: Account }
  | { phase: 'displaying_confirmation'; account: Account; code: string }
  | { phase: 'error'; error: string };

const COMPLETE_SHOWN_FOR = 1500;

const KEY_IS_GONE =
  'The account was deleted from this phone. Import it again before the wallet deletes its own key.';

/** On its confirmation the wallet deletes its key: none may be shown once the key is gone here. */
const isOutlived = (step: Step, keys: readonly { address: string }[]): boolean =>
  step.phase === 'displaying_confirmation' &&
  !keys.some(({ address }) => address === step.account.address);

/** The signer's end of moving a key: it is stored, read back, and only then confirmed. */
export function useKeyReception() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const [current, goTo] = useState<Step>({ phase: 'disclaimer' });
  const keys = useAccountsWithKey();
  const step: Step = isOutlived(current, keys) ? { phase: 'error', error: KEY_IS_GONE } : current;
  const fail = (error: string) => goTo({ phase: 'error', error });

  useEffect(() => {
    if (step.phase !== 'complete') return;
    const timer = setTimeout(() => navigation.goBack(), COMPLETE_SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [step.phase, navigation]);

  async function work(phase: 'importing' | 'signing', task: () => Promise<Step>): Promise<void> {
    goTo({ phase });
    await yieldToEventLoop();
    try {
      goTo(await task());
    } catch (error) {
      const { message } = toError(error);
      const advice = error instanceof AccountExistsError && error.advice;
      fail(advice ? `${message}\n\n${advice}` : message || 'Failed to import account');
    }
  }

  return {
    step,
    goTo,
    fail,
    leave: () => navigation.goBack(),
    start() {
      // Without a PIN nothing would guard the key, and nothing could release it
      if (hasPin) goTo({ phase: 'scanning' });
      else navigation.navigate('SecuritySetup', { returnsToCaller: true });
    },
    receive: (text: string) =>
      work('importing', async () => {
        const account = await receiveKey(text);
        await useWalletStore.getState().refresh();
        return { phase: 'asking_for_pin', account };
      }),
    async confirm(pin?: string) {
      if (step.phase !== 'asking_for_pin') return;
      const { account } = step;
      await work('signing', async () => {
        const code = await confirmKey(account.address, pin);
        return { phase: 'displaying_confirmation', account, code };
      });
    },
  };
}
