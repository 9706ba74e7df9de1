import { useMemo } from 'react';
import type { AccountRecord } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';
import { describeMissing } from '@/screens/send/form/assetNotice';
import { listOptions } from '@/screens/send/form/assetOptions';
import { selectOption, type SendForm } from '@/screens/send/form/sendForm';
import { useAnswer } from '@/components/hooks/useAnswer';

const noRows: [] = [];
const noAccount = { text: 'No account selected', canRetry: false };

/** What the account can send, and what of it is selected. */
export function useSendOptions(form: SendForm, account: AccountRecord | null) {
  const accountId = account?.id;
  const { wanted, networkId } = form;
  const { balance } = useMultiNetworkBalance(accountId ?? '');

  const loading = useAnswer(accountId, async () => {
    const isPartial = !!balance && balance.sourceNetworks.length < AVAILABLE_NETWORKS.length;
    await useWalletStore.getState().loadMultiNetworkBalance(accountId!, isPartial);
    return {};
  });
  const isLoading = !!account && !loading.answer;

  const rows = balance?.assets ?? noRows;
  const listed = useMemo(() => {
    const mappings = TokenMappingService.getInstance().getCachedMappings();
    return listOptions(wanted, networkId, { rows, mappings });
  }, [wanted, networkId, rows]);
  const selected = selectOption(form, listed.options);

  return {
    options: listed.options,
    selected,
    isLoading,
    notice: isLoading
      ? undefined
      : account
        ? describeMissing({
            ...{ wanted, networkId, selected, ...listed },
            answered: balance?.sourceNetworks,
          })
        : noAccount,
    loadAgain: loading.askAgain,
  };
}
