import { useEffect, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord } from '@/services/model/types';
import { getSignableAccounts } from '@/services/walletconnect/signableAccounts';
import type { Proposal } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { useLeave } from '@/components/shell/useLeave';
import { errorMessage } from '@/utils/errors/errorMessage';

const onItsWay =
  'The dApp hears of it when the connection is back. It is among your connected dApps, where you can end it.';

/** The choice of accounts, and the one answer to a proposal. */
export function useProposal(proposal: Proposal) {
  const leave = useLeave();
  const [accounts, setAccounts] = useState<AccountRecord[]>();
  const [leftOut, setLeftOut] = useState<readonly string[]>([]);
  const [kind, setKind] = useState<'connecting' | 'rejecting'>();
  const { isBusy, run } = useOneAtATime();
  const chosen = accounts?.filter(({ id }) => !leftOut.includes(id)) ?? [];
  const areAllChosen = chosen.length === (accounts?.length ?? 0);

  useEffect(() => {
    MultiAccountWalletService.getAllAccounts()
      .then(getSignableAccounts)
      .then(setAccounts, (error) => {
        console.error('Failed to load accounts:', error);
        setAccounts([]);
        showDialog('Error', 'Failed to load accounts');
      });
  }, []);

  const answer = (as: typeof kind, send: (service: WalletConnectService) => Promise<void>) =>
    run(async () => {
      setKind(as);
      try {
        await send(WalletConnectService.getInstance());
        leave();
        return true;
      } catch (error) {
        showDialog('Error', errorMessage(error));
        return false;
      }
    });

  return {
    accounts,
    chosen,
    areAllChosen,
    busy: isBusy ? kind : undefined,
    toggle: (id: string) =>
      setLeftOut((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id])),
    toggleAll: () => setLeftOut(areAllChosen ? chosen.map(({ id }) => id) : []),
    connect: () =>
      answer('connecting', async (service) => {
        const hasArrived = await service.approveSession(
          proposal,
          chosen.map(({ address }) => address),
        );
        if (hasArrived) showDialog('Success', 'Successfully connected to dApp', [{ text: 'OK' }]);
        else showDialog('Approved, and on Its Way', onItsWay, [{ text: 'OK' }]);
      }),
    reject: () =>
      answer('rejecting', (service) =>
        service.rejectSession(proposal).catch((error) => {
          console.error('Failed to reject session:', error);
        }),
      ),
  };
}
