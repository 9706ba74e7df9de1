/*
 * Holds the state behind a session proposal: the accounts that can sign, which of them are
 * selected, and the answer in progress. Accounts load through a query whose result also encodes
 * failure, and the selection is derived from them on each render. Both connect and reject go
 * through respond, which runs them under useOneAtATime, closes the screen after success and keeps
 * it open with an error dialog otherwise.
 */
import { useEffect, useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useDoNotDisturb } from '@/components/hooks/useDoNotDisturb';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import {
  getSignableAccounts,
  type SignableAccount,
} from '@/services/walletconnect/signableAccounts';
import type { Proposal } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { errorMessage } from '@/utils/errors/errorMessage';

const deliveryPendingText =
  'The dApp hears of it when the connection is back. It is among your connected dApps, where you can end it.';

/**
 * Resolves even on failure, with an object that lacks accounts. The hook can so tell a failed load
 * ({}) from one that has not finished (undefined).
 */
async function loadAccounts(): Promise<{ accounts?: SignableAccount[] }> {
  try {
    return {
      accounts: await getSignableAccounts(await MultiAccountWalletService.getAllAccounts()),
    };
  } catch (error) {
    console.error('Failed to load accounts:', error);
    return {};
  }
}

/** Selects the accounts for a session proposal, and approves or rejects it once. */
export function useProposal(proposal: Proposal) {
  const leave = useCloseScreen();
  const { data, refetch } = useDebouncedQuery('accounts', loadAccounts);
  const accounts = data?.accounts;
  const hasFailed = data !== undefined && !accounts;
  // Depends on hasFailed alone, so the dialog opens when the load turns out to have failed and not
  // again on each render.
  useEffect(() => {
    if (hasFailed) showDialog('Error', 'Failed to load accounts');
  }, [hasFailed]);
  // Keeps the deselected ids instead of the selected ones, so that accounts start out selected as
  // soon as they load, without another step to fill the state.
  const [deselectedIds, setDeselectedIds] = useState<readonly string[]>([]);
  // Not cleared after an answer. It only has a meaning together with isBusy, which is why
  // pendingAction combines the two.
  const [action, setAction] = useState<'connect' | 'reject'>();
  const { isBusy, run } = useOneAtATime();
  useDoNotDisturb(isBusy); // a link that is opened meanwhile waits for the outcome
  const selected = accounts?.filter(({ account }) => !deselectedIds.includes(account.id)) ?? [];
  // Also true while there are no accounts, as both sides are then 0.
  const areAllSelected = selected.length === (accounts?.length ?? 0);

  const respond = (next: typeof action, send: (service: WalletConnectService) => Promise<void>) =>
    run(async () => {
      setAction(next);
      try {
        await send(WalletConnectService.getInstance());
        // Reached only if send did not throw. After a failure the screen stays open with the
        // selection intact, so the user can try again.
        leave();
        return true;
      } catch (error) {
        showDialog('Error', errorMessage(error));
        return false;
      }
    });

  return {
    /** Undefined until they are loaded, or if that has failed. */
    accounts,
    loadAgain: hasFailed ? refetch : undefined,
    selected,
    areAllSelected,
    pendingAction: isBusy ? action : undefined,
    toggle: (id: string) =>
      setDeselectedIds((ids) =>
        ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
      ),
    // With three accounts and one deselected, the first call empties the list, which selects all
    // three. The next call puts all three ids into it, which selects none.
    toggleAll: () =>
      setDeselectedIds(areAllSelected ? selected.map(({ account }) => account.id) : []),
    connect: () =>
      respond('connect', async (service) => {
        // A false result is no failure: the session is approved but the dApp has not heard of it
        // yet, so only the text differs and the screen closes either way.
        const isDelivered = await service.approveSession(proposal, selected);
        if (isDelivered) showDialog('Success', 'Successfully connected to dApp', [{ text: 'OK' }]);
        else showDialog('Approved, and on Its Way', deliveryPendingText, [{ text: 'OK' }]);
      }),
    // A failed delivery is logged and swallowed here, so respond sees a success and the screen
    // closes. Passed on, the error would keep the user on a proposal that they have already turned
    // down.
    reject: () =>
      respond('reject', (service) =>
        service.rejectSession(proposal).catch((error) => {
          console.error('Failed to reject session:', error);
        }),
      ),
  };
}
