import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { explainAmount, typedAmount } from '@/components/form/typedAmount';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import type { RouteParamList } from '@/navigation/routes';
import type { Draft } from '@/screens/send/form/draft';
import { prepareTransfer, Refusal } from '@/screens/send/form/prepareTransfer';
import { readAmount } from '@/screens/send/form/sendForm';
import { useFeeEstimate } from './useFeeEstimate';
import { useCanSend } from './useCanSend';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { isStillMeant } from '@/components/recipient/isStillMeant';
import { useRecipient } from '@/components/recipient/useRecipient';
import { useRouteForm } from './useRouteForm';
import { useSendOptions } from './useSendOptions';

const COIN_DECIMALS = 6;

/** The payment that is being written, and the way to its confirmation. */
export function useSend() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const account = useActiveAccount();
  const [form, setForm] = useRouteForm();
  const assets = useSendOptions(form, account);
  const { selected } = assets;
  const recipient = useRecipient(form.recipient, form.networkId);
  const { maySend, hasLedgerSigner } = useCanSend(account, selected?.networkId ?? form.networkId);
  const { isBusy, run } = useOneAtATime();

  const amountText = readAmount(form, selected);
  const amount = typedAmount(amountText, selected?.decimals ?? COIN_DECIMALS);
  const known = {
    account,
    maySend,
    recipient,
    note: form.note,
    nft: form.nft,
    option: selected,
    amount,
    amountError: amount === undefined ? explainAmount(amountText) : undefined,
    mappingId: form.wanted?.mappingId,
  };
  const estimate = useFeeEstimate(known);
  const draft: Draft = { ...known, fee: estimate ?? form.fee ?? 0n };

  const send = async () => {
    if (!form.nft && !selected && assets.notice?.canRetry) {
      showDialog('Error', assets.notice.text);
      return assets.loadAgain();
    }
    try {
      const confirmation = await prepareTransfer(draft);
      const isMeant = await isStillMeant(recipient, (field) =>
        setForm((last) => ({ ...last, recipient: field })),
      );
      // Who has left meanwhile doesn't want to send any more
      if (isMeant && navigation.isFocused())
        navigation.navigate('TransactionConfirmation', confirmation);
    } catch (error) {
      if (error instanceof Refusal) {
        showDialog(error.title, error.message);
        // It may have been paid from another phone: what is offered is to agree with what was said
        if (account) void useWalletStore.getState().loadMultiNetworkBalance(account.id);
      } else {
        console.error('Error preparing transaction:', error);
        const message = error instanceof Error && explainFailure(error);
        showDialog('Error', message || 'Failed to prepare transaction');
      }
    }
  };

  return {
    form,
    setForm,
    assets,
    draft,
    amountText,
    hasLedgerSigner,
    isBusy,
    send: () => run(send),
  };
}
