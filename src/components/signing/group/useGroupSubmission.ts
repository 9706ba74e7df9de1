import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useSigner } from '@/components/signing/useSigner';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { registerNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import type { AccountRecord } from '@/services/model/types';
import { type explainRefusal } from '@/services/transactions/refusals';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import {
  finishEarlierGroup,
  type GroupOwner,
  lookUpEarlierGroup,
  submitSignedGroup,
} from '@/services/transactions/send/signedGroups';
import { toError } from '@/utils/errors/errorCauses';
import { abandonPendingGroup } from './abandonPendingGroup';

interface Options extends Omit<GroupOwner, 'address'> {
  account: AccountRecord | null;
  /** Says what a node's refusal means for this kind of group, where the usual words say too little. */
  explain?: typeof explainRefusal;
  /** A group was refused, or an earlier one has gone through; a dialog has said so. */
  onSettled?: (outcome: SendOutcome) => void;
}

interface Offer {
  /** Base64, in the order of the group. */
  transactions: string[];
  title: string;
  subtitle?: string;
  summary?: string;
  parties?: string[];
  /**
   * Fails when the group should not be sent any more. Asked at the last moment, as a person, a Ledger or a second
   * phone takes minutes to sign.
   */
  check?: () => Promise<void>;
  /** Tells of the success and leaves. Called once the screen is in view, and counts as seen. */
  onSent: (transactionId: string) => void;
}

export type GroupSubmission = ReturnType<typeof useGroupSubmission>;

/**
 * Has a group reviewed and signed, comes back, submits it once and tells what is known of it. While the fate of
 * an earlier group of the account is open no other is offered, also after a restart; the user may finish it.
 */
export function useGroupSubmission({ account, explain, onSettled, ...group }: Options) {
  const { purpose, networkId } = group;
  const failureTitle = purpose === 'swap' ? 'Swap Failed' : 'Submission Failed';
  const owner = account && { ...group, address: account.address };
  const key = `${account?.address} ${networkId}`;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const signer = useSigner(account?.address, networkId);
  const { isVisible } = useVisibility();
  /** What is known of each account and network that was asked about: null when all is settled. */
  const [earlier, setEarlier] = useState<Record<string, SendOutcome | null>>({});
  const [running, setRunning] = useState(0);
  const [isWaiting, setIsWaiting] = useState(false);
  const waiting = useRef<AbortController>(undefined);
  const success = useRef<() => void>(undefined);
  const [hasSucceeded, setHasSucceeded] = useState(false);
  const isMounted = useRef(true);
  const settled = useStableCallback((outcome: SendOutcome) => onSettled?.(outcome));

  async function run(work: () => Promise<SendOutcome | undefined>, offer?: Offer): Promise<void> {
    setRunning((count) => count + 1);
    let outcome: SendOutcome | undefined;
    try {
      await offer?.check?.();
      setIsWaiting(offer !== undefined);
      outcome = await work();
    } catch (error) {
      console.error(`Error executing ${purpose}:`, error);
      const reason = explainFailure(toError(error));
      const isTold = reason.endsWith('Nothing was sent.');
      if (offer) showDialog(failureTitle, isTold ? reason : `${reason}\n\nNothing was sent.`);
    }
    setIsWaiting(false);
    setRunning((count) => count - 1);
    setEarlier((all) => ({ ...all, [key]: outcome?.status === 'unknown' ? outcome : null }));
    if (outcome) tell(outcome, offer);
  }

  function tell(outcome: SendOutcome, offer?: Offer): void {
    if (outcome.status === 'sent' && offer && isMounted.current) {
      success.current = () => {
        void acknowledgeOutcome(outcome);
        offer.onSent(outcome.transactionId);
      };
      return setHasSucceeded(true);
    }
    // That an earlier one is still open stands on the screen
    if (outcome.status === 'unknown' && !offer) return;
    showOutcome(outcome, {
      subject: purpose,
      failureTitle,
      explain,
      onRetry: finishEarlier,
      onSendAgain: offer && (() => undefined), // it can be reviewed again
    });
    if (outcome.status !== 'unknown' && isMounted.current) settled(outcome);
  }

  function finishEarlier(): void {
    if (owner) void run(() => finishEarlierGroup(owner));
  }

  async function giveUpEarlier(): Promise<void> {
    if (!owner) return;
    setRunning((count) => count + 1);
    if (await abandonPendingGroup(owner)) setEarlier((all) => ({ ...all, [key]: null }));
    setRunning((count) => count - 1);
  }

  const lookUpOnEntry = useEffectEvent(() => {
    if (owner) void run(() => lookUpEarlierGroup(owner));
  });
  useEffect(() => {
    const timer = setTimeout(() => lookUpOnEntry());
    return () => clearTimeout(timer);
  }, [key]);

  useEffect(() => {
    isMounted.current = true;
    return () => void (isMounted.current = false);
  }, []);

  useEffect(() => {
    if (!hasSucceeded || !isVisible) return;
    const tellSuccess = success.current;
    success.current = undefined;
    tellSuccess?.();
  }, [hasSucceeded, isVisible]);

  const isBusy = running > 0 || hasSucceeded;
  const canOffer = !isBusy && earlier[key] === null && signer?.keyLocation !== 'none';

  return {
    purpose,
    /** Something is being submitted or looked up. */
    isBusy,
    /** For the modal that says so. */
    isWaiting,
    /** What is on its way goes on, and stands in the way of the next one until its fate is known. */
    stopWaiting: () => waiting.current?.abort(),
    canOffer,
    unsettled: earlier[key] ?? undefined,
    /** Why nobody here can sign for the account. */
    refusal: signer?.keyLocation === 'none' ? signer.cannotSignReason : undefined,
    finishEarlier,
    giveUpEarlier,
    review(offer: Offer): void {
      // A second tap would give the open signing screen callbacks that it no longer reads
      if (!owner || !canOffer || !navigation.isFocused()) return;
      const { transactions, title, subtitle, summary, parties } = offer;
      const callbackId = registerNavigationCallbacks({
        onReject: (leave) => leave(),
        async onSuccess({ signedTransactions: signed }, leave) {
          if (!signed?.length) return showDialog('Error', 'No signed transactions returned');
          leave();
          const { signal } = (waiting.current = new AbortController());
          const group = { ...owner, signed, summary, parties, callbacks: { signal } };
          await run(() => submitSignedGroup(group), offer);
        },
      });
      const params = { transactions, account, title, subtitle, networkId, callbackId };
      navigation.navigate('UniversalTransactionSigning', params);
    },
  };
}
