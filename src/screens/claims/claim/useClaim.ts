import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { bytesToBase64 } from 'algosdk';
import { useState } from 'react';
import { Keyboard } from 'react-native';
import Toast from 'react-native-toast-message';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { verifyNameOwner } from '@/components/recipient/verifyNameOwner';
import type { RecipientField } from '@/components/recipient/recipient';
import { useRecipient } from '@/components/recipient/useRecipient';
import { useGroupSubmission } from '@/components/signing/group/useGroupSubmission';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { changeText, refusalText } from '@/screens/claims/claimTexts';
import { CLAIM_NETWORK, type ClaimableItem } from '@/services/claims/claimableItem';
import { countFitting, planClaims } from '@/services/claims/claimPlan';
import { readCurrentClaims } from '@/services/claims/currentClaims';
import type { AccountRecord } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { type Arc200Claim, RefusedClaims } from '@/services/transactions/create/claimGroup';
import { explainFailure } from '@/services/transactions/explainFailure';
import { hasFailed } from '@/services/transactions/send/tell/outcome';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import type { TransactionGroup } from '@/services/transactions/types';
import { useClaimableStore } from '@/stores/claimableStore';
import { toError } from '@/utils/errors/errorCauses';

/** After this delay, the token index usually contains the claim. */
const RELOAD_DELAY_MS = 8000;

export interface ClaimOptions {
  /** All allowances to claim. Those that don't fit into one group remain for the next one. */
  all: ClaimableItem[];
  /** Called with the current allowances if some have changed or no longer exist. */
  onChange(all: ClaimableItem[]): void;
  /** The title of the signing screen. */
  signingTitle(items: readonly ClaimableItem[]): string;
  build(claims: Arc200Claim[]): Promise<TransactionGroup>;
}

/** For example "USDC, UNIT to dave.zun". Without a recipient, the account has claimed them for itself. */
function describeClaim(items: readonly ClaimableItem[], recipient?: string): string {
  const symbols = [...new Set(items.map(({ tokenSymbol }) => tokenSymbol))].join(', ');
  return recipient ? `${symbols} to ${recipient}` : symbols;
}

function explainClaimFailure(failure: Error, items: readonly ClaimableItem[]): string {
  const reason = explainFailure(failure) || 'Failed to build claim transaction';
  const isRefused = ({ contractId, owner }: ClaimableItem) =>
    failure instanceof RefusedClaims &&
    failure.claims.some((claim) => claim.contractId === contractId && claim.from === owner);
  const refused = items.filter(isRefused);
  const hasOthers = refused.length > 0 && refused.length < items.length;
  return hasOthers ? refusalText(refused, reason) : reason;
}

/** The state of a claim, from the selection of the recipient to the submission. */
export function useClaim(
  { all, onChange, signingTitle, build }: ClaimOptions,
  account: AccountRecord,
) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const [isToSelf, setIsToSelf] = useState(true);
  const [field, setField] = useState<RecipientField>({ text: '' });
  const [isBuilding, setIsBuilding] = useState(false);
  const recipient = useRecipient(isToSelf ? { text: '' } : field, CLAIM_NETWORK);
  const sender = account.address;
  const to = isToSelf ? sender : recipient.address;
  const planKey = [to, ...all.map(({ id }) => id)].join(' ');
  const plan = useDebouncedQuery(planKey, () => planClaims(all, to)).data;
  const items = all.slice(0, plan?.count ?? countFitting(all));

  function showList(): void {
    const params = { pendingRefresh: true, claimedItemIds: items.map(({ id }) => id) };
    navigation.reset({
      index: 1,
      routes: [{ name: 'HomeMain' }, { name: 'ClaimableTokens', params }],
    });
  }

  const submission = useGroupSubmission({
    purpose: 'claim',
    account,
    networkId: CLAIM_NETWORK,
    waitingTexts: {
      title: 'Submitting your claim',
      message: 'Your claim is on its way to the network.',
    },
    // An earlier claim may have included allowances that this screen still shows
    onSettled: (outcome) => !(outcome && hasFailed(outcome)) && showList(),
  });
  const canClaim = to !== undefined && !isBuilding && submission.canSubmit;

  async function claim(): Promise<void> {
    if (!canClaim) return;
    Keyboard.dismiss();
    setIsBuilding(true);
    try {
      const current = await readCurrentClaims(items);
      if (!navigation.isFocused()) return setIsBuilding(false); // the user has left the screen in the meantime
      if (current.length < items.length || current.some((item) => !items.includes(item))) {
        const remaining = [...current, ...all.slice(items.length)];
        if (remaining.length > 0) onChange(remaining);
        else showList();
        showDialog('Changed Meanwhile', changeText(items, current));
        setIsBuilding(false);
        return;
      }
      const common = { to, sender, networkId: CLAIM_NETWORK };
      if (!(await verifyNameOwner(recipient, setField))) return setIsBuilding(false);
      const { txnBytes } = await build(
        items.map(({ contractId, owner, amount }) => ({
          ...common,
          contractId,
          from: owner,
          amount,
        })),
      );
      submission.review({
        transactions: txnBytes.map(bytesToBase64),
        title: signingTitle(items),
        summary: describeClaim(items, isToSelf ? undefined : (recipient.name ?? formatAddress(to))),
        parties: [sender, to, ...items.map(({ owner }) => owner)],
        onSent(transactionId) {
          useClaimableStore.getState().markClaimed(items, transactionId);
          Toast.show({ type: 'success', text1: 'Claim submitted', position: 'top' });
          setTimeout(() => transactionHooks.reloadBalances?.([sender, to]), RELOAD_DELAY_MS);
          showList();
        },
      });
    } catch (error) {
      console.error('Failed to build claim transaction:', error);
      showDialog('Claim Failed', explainClaimFailure(toError(error), items));
    }
    setIsBuilding(false);
  }

  const isBusy = isBuilding || (submission.isBusy && !submission.unclearOutcome);
  return {
    items,
    isToSelf,
    setIsToSelf,
    field,
    setField,
    recipient,
    fee: plan?.fee,
    submission,
    isBusy,
    canClaim,
    claim,
  };
}
