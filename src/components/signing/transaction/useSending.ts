import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { askToRepeat } from '@/components/signing/outcome/askToRepeat';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { toSendRequest } from '@/services/transactions/requests';
import { prepareRequest } from '@/services/transactions/send/prepare/prepareRequest';
import { isUnclear } from '@/services/transactions/send/tell/outcome';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { useTransactionAuthController } from './useTransactionAuthController';

interface Options {
  /** What the request does, in the past, for example "sent 12.50 ZUN to bob.zun". */
  done?: string;
  /** What is sent, in lower case, such as "rekey". */
  subject?: string;
  /** Called before the user authorises. Returns false if it can't go on. */
  prepare?: (request: SigningRequest) => Promise<boolean>;
  /** The request, or an earlier one that was finished instead, has ended. */
  onEnd: (result: SigningResult) => void;
}

/**
 * Has a request signed and sent. An equal one of the last day is only repeated if the user says so, and one that is unclear
 * must be finished first. Show the modal with `modal`.
 */
export function useSending({ done, subject, prepare, ...options }: Options) {
  const onEnd = useStableCallback(options.onEnd);
  const navigation = useNavigation();
  const controller = useTransactionAuthController();
  const [request, setRequest] = useState<SigningRequest | null>(null);

  async function authorise(next: SigningRequest): Promise<void> {
    const isReady = (await prepare?.(next)) ?? true;
    if (isReady && navigation.isFocused()) setRequest(next);
  }

  async function proceed(next: SigningRequest, result: SigningResult): Promise<void> {
    const { outcome } = result;
    if (!outcome?.isEarlier || outcome.status === 'overtaken') onEnd(result);
    else if (isUnclear(outcome))
      showOutcome(outcome, {
        subject,
        onFinished: (finished) => onEnd({ success: false, outcome: finished }),
      });
    else if (await askToRepeat(outcome, done))
      await authorise({ ...next, repeats: outcome.transactionId });
  }

  return {
    async send(next: SigningRequest): Promise<void> {
      // If that can't be found out yet, `submitOnce` does it after the authorisation
      const outcome = await prepareRequest(toSendRequest(next)!).then(
        ({ obstacle }) => obstacle,
        () => undefined,
      );
      await (outcome ? proceed(next, { success: false, outcome }) : authorise(next));
    },
    modal: {
      visible: request !== null,
      controller,
      request,
      onCancel: () => setRequest(null),
      onComplete(_: boolean, result: SigningResult) {
        setRequest(null);
        void proceed(request!, result);
      },
    },
  };
}
