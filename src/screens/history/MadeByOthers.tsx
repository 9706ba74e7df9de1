import { useEffect, useState } from 'react';

import { Note } from '@/components/ui/content/Note';
import type { RouteTransaction } from '@/navigation/transactionRoute';
import { readSender } from '@/services/network/history/readSender';
import type { NetworkId } from '@/services/network/networks';

interface MadeByOthersProps {
  transaction: RouteTransaction;
  accountAddress: string;
  networkId: NetworkId;
}

/**
 * Warns if the account didn't send itself what it has "sent". It may have allowed that, but anyone can also write a contract
 * that says so, to have an address copied that looks like a friend's.
 */
export function MadeByOthers({ transaction, accountAddress, networkId }: MadeByOthersProps) {
  const { id, type, from, to } = transaction;
  const isTransfer = type === 'asset-transfer' || type === 'arc200-transfer';
  const isSent = isTransfer && from === accountAddress && to !== from;
  const [sender, setSender] = useState<string>();
  useEffect(() => {
    if (isSent) void readSender(id, networkId).then(setSender);
  }, [isSent, id, networkId]);
  if (!sender || sender === from) return null;
  return (
    <Note icon="alert-circle" color="warning" isLive>
      Another account made this transfer. Only copy an address that you know.
    </Note>
  );
}
