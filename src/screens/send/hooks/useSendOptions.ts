import { useMemo } from 'react';
import type { AccountRecord } from '@/services/model/types';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { describeMissingAsset } from '@/screens/send/form/assetNotice';
import { listOptions } from '@/screens/send/form/assetOptions';
import { selectOption, type SendForm } from '@/screens/send/form/sendForm';
import { useCurrentBalance } from '@/components/assets/useCurrentBalance';

const noRows: [] = [];
const noAccount = { text: 'No account selected', canRetry: false };

/** The assets that the account can send, and the selected one. */
export function useSendOptions(form: SendForm, account: AccountRecord | null) {
  const accountId = account?.id;
  const { networkId } = form;
  const { requested } = form.token;
  const { balance, loadState, isUpdating, reload } = useCurrentBalance(accountId);
  const isLoading = !!account && loadState === 'running';

  const rows = balance?.assets ?? noRows;
  const listed = useMemo(() => {
    const mappings = TokenMappingService.getInstance().getCachedMappings();
    return listOptions(requested, networkId, { rows, mappings });
  }, [requested, networkId, rows]);
  const selected = selectOption(form, listed.options);

  return {
    options: listed.options,
    selected,
    isLoading,
    isUpdating,
    notice: isLoading
      ? undefined
      : account
        ? describeMissingAsset({
            requested,
            networkId,
            selected,
            ...listed,
            loadedNetworks: loadState === 'failed' ? undefined : balance?.sourceNetworks,
          })
        : noAccount,
    reload,
  };
}
