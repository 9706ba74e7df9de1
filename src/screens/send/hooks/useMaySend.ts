import { type AccountRecord, AccountType } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { findLedgerSigner } from '@/services/transactions/sign/ledgerSigner';
import { useAnswer } from '@/components/hooks/useAnswer';

/** Whether the account can send at all: one that is only watched needs a Ledger that signs for it. */
export function useMaySend(account: AccountRecord | null, networkId: NetworkId): boolean {
  const isWatched = account?.type === AccountType.WATCH;
  const signer = useAnswer(isWatched ? `${networkId} ${account.address}` : undefined, async () => ({
    ledger: await findLedgerSigner(account!.address, networkId),
  }));
  return !isWatched || !!signer.answer?.ledger;
}
