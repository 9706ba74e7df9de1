import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { explainInvalidAmount, parseTypedAmount } from '@/components/form/parseTypedAmount';
import { showDialog } from '@/platform/dialogs/dialogs';
import { usePayer } from '@/components/accounts/usePayer';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import type { RouteParamList } from '@/navigation/routes';
import type { Draft } from '@/screens/send/form/draft';
import { prepareTransfer, InvalidPaymentError } from '@/screens/send/form/prepareTransfer';
import { describeOtherNetwork } from '@/screens/send/form/paymentTexts';
import { changeRecipient, isEmpty, networkOfNames, readAmount } from '@/screens/send/form/sendForm';
import { useFeeEstimate } from './useFeeEstimate';
import { useCanSend } from './useCanSend';
import { explainFailure } from '@/services/transactions/explainFailure';
import { verifyNameOwner } from '@/components/recipient/verifyNameOwner';
import { useRecipient } from '@/components/recipient/useRecipient';
import { useRecipientProfile } from '@/components/names/useRecipientProfile';
import { useRouteForm } from './useRouteForm';
import { useSendOptions } from './useSendOptions';

const COIN_DECIMALS = 6;

/** The state of the send screen. `send` validates the payment and opens its confirmation. */
export function useSend() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const [form, setForm] = useRouteForm();
  const account = usePayer(useActiveAccount(), !isEmpty(form), [
    form.accountId,
    (accountId) => setForm((last) => ({ ...last, accountId })),
  ]);
  const assets = useSendOptions(form, account);
  const { selected } = assets;
  const recipientNetwork = networkOfNames(form, selected);
  const recipient = useRecipient(form.recipient, recipientNetwork);
  // Looked up here already, so that the confirmation has it from the start
  const { profile } = useRecipientProfile(recipient.address ?? '');
  const { canSend, ...signing } = useCanSend(account, selected?.networkId ?? form.networkId);
  const { isBusy, run } = useOneAtATime();

  const amountText = readAmount(form, selected);
  const amount = parseTypedAmount(amountText, selected?.decimals ?? COIN_DECIMALS);
  const draftWithoutFee = {
    account,
    canSend,
    recipient,
    // The keyboard's return key adds a line, and an exchange would not recognise its number then
    note: form.note.isFixed ? form.note.text : form.note.text.trim(),
    notice: describeOtherNetwork(form, selected),
    nft: form.token.nft,
    option: selected,
    amount,
    amountError: amount === undefined ? explainInvalidAmount(amountText) : undefined,
    mappingId: form.token.requested?.mappingId,
  };
  const estimate = useFeeEstimate(draftWithoutFee);
  const draft: Draft = { ...draftWithoutFee, fee: estimate ?? form.fee ?? 0n };

  const send = async () => {
    if (!draft.nft && !selected && assets.notice?.canRetry) {
      showDialog('Error', assets.notice.text);
      return assets.reload();
    }
    try {
      const confirmation = await prepareTransfer(draft);
      const isMeant = await verifyNameOwner(recipient, (field) =>
        setForm((last) => changeRecipient(last, field)),
      );
      // Leaving the screen while the payment is validated cancels it
      if (isMeant && navigation.isFocused())
        navigation.navigate('TransactionConfirmation', {
          ...confirmation,
          recipientName: confirmation.recipientName ?? (profile?.name || undefined),
        });
    } catch (error) {
      if (error instanceof InvalidPaymentError) {
        showDialog(error.title, error.message);
        // The shown balance may be outdated, for example after a payment from another phone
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
    recipientNetwork,
    amountText,
    ...signing,
    isBusy,
    send: () => run(send),
  };
}
