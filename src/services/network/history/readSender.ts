import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';

/** The address whose account has sent a confirmed transaction. Undefined if it can't be found out. */
export async function readSender(id: string, networkId: NetworkId): Promise<string | undefined> {
  const indexer = NetworkService.getInstance(networkId).getIndexerClient();
  const search = indexer.searchForTransactions().txid(id).do();
  return search.then(
    ({ transactions }) => transactions[0]?.sender,
    () => undefined,
  );
}
