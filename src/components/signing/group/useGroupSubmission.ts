import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { askToRepeat } from '@/components/signing/outcome/askToRepeat';
import { finishAndWait, showOutcome } from '@/components/signing/outcome/showOutcome';
import { whileWaiting, type WaitingTexts } from '@/components/signing/outcome/whileWaiting';
import { useWhenVisible } from '@/components/hooks/useWhenVisible';
import { useSigner } from '@/components/signing/useSigner';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { registerNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import type { AccountRecord } from '@/services/model/types';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { type explainRefusal } from '@/services/transactions/refusals';
import { explainFailure } from '@/services/transactions/explainFailure';
import { isSent, isUnclear, type SendOutcome } from '@/services/transactions/send/tell/outcome';
import {
  findEarlierGroup,
  type GroupIdentity,
  type GroupOwner,
  submitSignedGroup,
} from '@/services/transactions/send/signedGroups';
import { toError } from '@/utils/errors/errorCauses';
import { giveUpWithDialog } from './giveUpWithDialog';

interface Options extends Omit<GroupOwner, 'address'> {
  account: AccountRecord | null;
  /** Explains why a node has refused this kind of group, if the usual text says too little. */
  explain?: typeof explainRefusal;
  /** Shown while a group is submitted. */
  waitingTexts: WaitingTexts;
  /**
   * Called after a group was refused or an earlier one was finished, once the screen is visible. Without an outcome, the earlier
   * one was given up.
   */
  onSettled?: (outcome?: SendOutcome) => void;
}

interface PreparedGroup
  extends
    GroupIdentity,
    Pick<
      RouteParamList['UniversalTransactionSigning'],
      'transactions' | 'guardedBalance' | 'warning'
    > {
  title: string;
  parties?: string[];
  /**
   * Throws if the group should no longer be sent. Called right before it is submitted, because signing on a Ledger or
   * on a second phone may take minutes.
   */
  check?: () => Promise<void>;
  /** Reports the success and leaves the screen. Called when the screen is visible. */
  onSent: (transactionId: string) => void;
}

export type GroupSubmission = ReturnType<typeof useGroupSubmission>;

/**
 * Opens the signing screen for a group, submits it once and reports the outcome. As long as the outcome of an earlier
 * group of the account is unknown, no other can be submitted, even after a restart. The user can submit the earlier
 * one again or give it up.
 */
export function useGroupSubmission({
  account,
  explain,
  onSettled,
  waitingTexts,
  ...group
}: Options) {
  const { purpose, networkId } = group;
  const failureTitle = purpose === 'swap' ? 'Swap Failed' : 'Submission Failed';
  const owner = account && { ...group, address: account.address };
  const key = `${account?.address} ${networkId}`;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const signer = useSigner(account?.address, networkId);
  const whenVisible = useWhenVisible();
  /** The unknown outcome of an earlier group by account and network, or null if there is none. */
  const [earlierOutcomes, setEarlierOutcomes] = useState<Record<string, SendOutcome | null>>({});
  const unclearOutcome = earlierOutcomes[key] ?? undefined;
  const [runningCount, setRunningCount] = useState(0);
  const [hasSucceeded, setHasSucceeded] = useState(false);
  const isMounted = useRef(true);
  const settle = useStableCallback((outcome?: SendOutcome) => onSettled?.(outcome));
  const notifySettled = (outcome?: SendOutcome) => whenVisible(() => settle(outcome));

  async function run(
    work: () => Promise<SendOutcome | undefined>,
    prepared?: PreparedGroup,
  ): Promise<void> {
    setRunningCount((count) => count + 1);
    let outcome: SendOutcome | undefined;
    try {
      outcome = await work();
    } catch (error) {
      console.error(`Error executing ${purpose}:`, error);
      const reason = explainFailure(toError(error));
      const saysNotSent = reason.endsWith('Nothing was sent.');
      if (prepared)
        showDialog(failureTitle, saysNotSent ? reason : `${reason}\n\nNothing was sent.`);
    }
    setRunningCount((count) => count - 1);
    setEarlierOutcomes((all) => ({
      ...all,
      // From now on it is an earlier one, which the page asks to finish before the next
      [key]:
        outcome && isUnclear(outcome)
          ? { sentAt: Date.now(), ...outcome, isEarlier: true as const }
          : null,
    }));
    if (outcome) reportOutcome(outcome, prepared);
  }

  function reportOutcome(outcome: SendOutcome, prepared?: PreparedGroup): void {
    if (isSent(outcome) && prepared && isMounted.current) {
      setHasSucceeded(true);
      return whenVisible(() => prepared.onSent(outcome.transactionId));
    }
    // The screen already says that the outcome of an earlier group is unclear
    if (isUnclear(outcome) && !prepared) return;
    const onFinished = (next: SendOutcome) => void run(async () => next);
    showOutcome(outcome, { subject: purpose, failureTitle, explain, onFinished });
    if (!isUnclear(outcome)) notifySettled(outcome);
  }

  async function giveUpEarlier(): Promise<void> {
    if (!owner || !unclearOutcome) return;
    setRunningCount((count) => count + 1);
    if (await giveUpWithDialog(purpose, unclearOutcome.transactionId)) {
      setEarlierOutcomes((all) => ({ ...all, [key]: null }));
      notifySettled();
    }
    setRunningCount((count) => count - 1);
  }

  const lookUpEarlier = useEffectEvent(() => {
    if (owner) void run(() => findEarlierGroup(owner));
  });
  useEffect(() => {
    const timer = setTimeout(() => lookUpEarlier());
    const stop = lateOutcomes.on('corrected', () => lookUpEarlier());
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [key]);

  useEffect(() => {
    isMounted.current = true;
    return () => void (isMounted.current = false);
  }, []);

  const isBusy = runningCount > 0 || hasSucceeded;
  const canSubmit = !isBusy && earlierOutcomes[key] === null && signer?.keyLocation !== 'none';

  return {
    purpose,
    /** A group is being submitted or looked up. */
    isBusy,
    canSubmit,
    unclearOutcome,
    /** Why the wallet can't sign for the account. */
    refusal: signer?.keyLocation === 'none' ? signer.cannotSignReason : undefined,
    finishEarlier() {
      if (!unclearOutcome) return;
      const { transactionId } = unclearOutcome;
      void run(() => finishAndWait({ transactionId }));
    },
    giveUpEarlier,
    /**
     * Asks whether to repeat an equal group of the last day. `done` says what it did. Returns what identifies the next
     * one, or undefined if the user doesn't want it or has to finish an earlier one first.
     */
    async confirmRepetition(
      identity: GroupIdentity,
      done: string,
    ): Promise<GroupIdentity | undefined> {
      const earlier = owner && (await findEarlierGroup({ ...owner, ...identity }));
      if (!earlier) return identity;
      // Shown like any other group that must be finished first, before the user signs in vain
      if (isUnclear(earlier)) return void (await run(async () => earlier));
      if (earlier.status !== 'confirmed') return void showOutcome(earlier, { subject: purpose });
      const isWanted = await askToRepeat(earlier, done, 'Swap Again');
      return isWanted ? { ...identity, repeats: earlier.transactionId } : undefined;
    },
    review(prepared: PreparedGroup): void {
      // A second tap would register new callbacks, but the open signing screen uses the first ones
      if (!owner || !canSubmit || !navigation.isFocused()) return;
      const { transactions, guardedBalance, title, warning, parties } = prepared;
      const { summary, content, repeats } = prepared;
      const callbackId = registerNavigationCallbacks({
        onReject: (leave) => leave(),
        async onSuccess({ signedTransactions: signed }, leave) {
          if (!signed?.length) return showDialog('Error', 'No signed transactions returned');
          leave();
          const signedGroup = { ...owner, summary, content, repeats, signed, parties };
          await run(async () => {
            await prepared.check?.();
            return whileWaiting(waitingTexts, (signal) =>
              submitSignedGroup({ ...signedGroup, callbacks: { signal } }),
            );
          }, prepared);
        },
      });
      const isClaim = purpose === 'claim';
      const shown = { transactions, guardedBalance, title, warning, isClaim };
      const params = { ...shown, account, networkId, callbackId };
      navigation.navigate('UniversalTransactionSigning', params);
    },
  };
}
