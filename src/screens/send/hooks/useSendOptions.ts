import { useMemo } from 'react';
import type { AccountRecord } from '@/services/model/types';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { describeMissing } from '@/screens/send/form/assetNotice';
import { listOptions } from '@/screens/send/form/assetOptions';
import { selectOption, type SendForm } from '@/screens/send/form/sendForm';
import { useCurrentBalance } from '@/components/assets/useCurrentBalance';

const noRows: [] = [];
const noAccount = { text: 'No account selected', canRetry: false };

/** What the account can send, and what of it is selected. */
export function useSendOptions(form: SendForm, account: AccountRecord | null) {
  const accountId = account?.id;
  const { wanted, networkId } = form;
  const { balance, loadState, reload } = useCurrentBalance(accountId);
  const isLoading = !!account && loadState === 'running';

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
            answered: loadState === 'failed' ? undefined : balance?.sourceNetworks,
          })
        : noAccount,
    loadAgain: reload,
  };
}
