import { useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { useSending } from '@/components/signing/transaction/useSending';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import { describeSigner, describeSignersElsewhere } from '@/services/keyLoss/describeSigner';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { accountName, nameWithAddress } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { OTHER_KEY } from '@/services/transactions/refusals';
import { explainFailure } from '@/services/transactions/explainFailure';
import { isFulfilled } from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { useWalletStore } from '@/stores/walletStore';
import { shortenId } from '@/utils/shortenId';
import {
  confirmationTexts,
  describeFailure,
  type MethodTexts,
  type RekeyMethod,
} from './rekeyTexts';

interface Rekey {
  account: AccountRecord;
  /** The account itself if its rekey is reversed. */
  target: AccountRecord;
  method: RekeyMethod;
  texts: MethodTexts;
  networkId: NetworkId;
}

interface ConfirmedRekey extends Rekey {
  /** Whose keys sign on the other networks. Looked up meanwhile, as the result must not wait for them. */
  elsewhere: Promise<string[]>;
}

/**
 * Asks for confirmation, has the rekey signed and submitted, and shows the outcome. It is signed exactly as confirmed,
 * even if the form has changed since. `checkAgain` brings the form up to date afterwards.
 */
export function useRekeyExecution(leave: () => void, checkAgain: () => void) {
  const [confirmedRekey, setConfirmedRekey] = useState<ConfirmedRekey>();
  const [isSent, setIsSent] = useState(false);
  const { isBusy, run } = useOneAtATime();
  const subject = confirmedRekey?.method === 'reverse' ? 'rekey removal' : 'rekey';
  const { send, modal } = useSending({
    subject,
    done: `made this ${subject}`,
    onEnd: (result) => void showResult(confirmedRekey!, result),
  });

  function confirm(rekey: Rekey): void {
    const { method, texts, networkId, account, target } = rekey;
    const { title, message, yes } = confirmationTexts(
      method,
      texts,
      networkId,
      account.address,
      target.address,
    );
    const start = () =>
      void run(() => {
        const elsewhere = describeSignersElsewhere(account.address, networkId, target.address);
        setConfirmedRekey({ ...rekey, elsewhere });
        return send(toRequest(rekey));
      });
    showDialog(title, message, [
      { text: 'Cancel', style: 'cancel' },
      { text: yes, style: 'destructive', onPress: start },
    ]);
  }

  async function showResult(
    rekey: ConfirmedRekey,
    { outcome, error }: SigningResult,
  ): Promise<void> {
    const { method, networkId } = rekey;
    const { address } = rekey.account;
    checkAgain();
    if (!outcome || outcome.status === 'refused') {
      const reason = outcome?.refusal ?? (error?.message || 'Unknown error occurred');
      const message = outcome ? describeOutcome(outcome).message : error && explainFailure(error);
      const [title, explanation] = describeFailure(method, networkId, reason, message || reason);
      const signer = OTHER_KEY.test(reason) ? await describeSigner(address, networkId) : undefined;
      showDialog(title, [explanation, signer].filter(Boolean).join('\n\n'));
      return;
    }
    if (outcome.status === 'overtaken') {
      const { title, message } = describeOutcome(outcome);
      const signer = await describeSigner(address, networkId);
      showDialog(title, [message, signer].filter(Boolean).join('\n\n'));
      return;
    }
    setIsSent(isFulfilled(outcome));
    const isNew = outcome.status === 'confirmed' && outcome.sentAt === undefined;
    if (isNew || outcome.status === 'inEffect') await updateRecord(rekey);
    const { doneTitle, done } = rekey.texts;
    showOutcome(outcome, {
      subject,
      success: {
        title: doneTitle,
        message: [
          done,
          ...(await rekey.elsewhere),
          `Transaction ID: ${shortenId(outcome.transactionId)}`,
        ].join('\n\n'),
      },
      needsConfirmation: true,
      onSent: leave,
      onFinished: (finished) => void showResult(rekey, { success: false, outcome: finished }),
    });
  }

  return { confirm, isBusy, isSent, modal };
}

function toRequest({ account, target, method, networkId }: Rekey): SigningRequest {
  const newKey = method === 'reverse' ? 'its own key' : nameWithAddress(target);
  const summary = `${accountName(account)} to ${newKey} on ${getNetworkDisplayName(networkId)}`;
  const from = { fromAddress: account.address, networkId };
  const note = `Rekey to ${target.label || 'account'}`;
  return method === 'reverse'
    ? {
        type: 'rekey_reverse',
        account,
        networkId,
        summary,
        rekeyParams: { ...from, note: 'Remove rekey - return to self' },
      }
    : {
        type: 'rekey',
        account,
        networkId,
        summary,
        rekeyParams: { ...from, rekeyToAddress: target.address, note },
      };
}

/**
 * Updates the account record at once, before the reload that follows every transaction. The record describes only the
 * active network.
 */
async function updateRecord({ account, target, method, networkId }: Rekey): Promise<void> {
  if (networkId !== NetworkService.getInstance().getCurrentNetworkId()) return;
  const manager = RekeyManager.getInstance();
  const change = (current: AccountRecord, wallet: WalletRecord): Promise<AccountRecord> => {
    if (method === 'ledger') return manager.rekeyToLedger(current, target, wallet);
    if (method === 'airgap') return manager.rekeyToAirgap(current, target, wallet);
    const info = { isRekeyed: method !== 'reverse', authAddress: target.address };
    return manager.updateAccountWithRekeyInfo(current, info, wallet);
  };
  try {
    await MultiAccountWalletService.updateAccountMetadata(account.id, change);
    await useWalletStore.getState().refresh();
  } catch (error) {
    console.error('Failed to update rekey metadata immediately:', error);
  }
}
