import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { RateLimit } from '@/services/network/node/rateLimit';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** The rekey state of an address on one network. */
export interface NetworkRekey {
  networkId: NetworkId;
  /** Undefined if the address isn't rekeyed. */
  authAddress?: string;
  /** Whether the network didn't respond in time. */
  isUnanswered?: true;
}

/** For each request. If one takes longer, no more requests are sent to that network. */
const REQUEST_TIMEOUT_MS = 5_000;
/** For all requests together: nodes allow about 50 requests per second, and a wallet may have hundreds of accounts. */
const TOTAL_TIMEOUT_MS = 15_000;

/** Asks each network for the rekey state of addresses, without a cache. Never rejects. */
export async function readManyRekeys(
  addresses: readonly string[],
  networkIds: readonly NetworkId[],
): Promise<NetworkRekey[][]> {
  const answers = await Promise.all(networkIds.map((id) => readNetworkRekeys(id, addresses)));
  return addresses.map((_, i) => answers.map((rekeys) => rekeys[i]!));
}

async function readNetworkRekeys(
  networkId: NetworkId,
  addresses: readonly string[],
): Promise<NetworkRekey[]> {
  const rekeys = addresses.map((): NetworkRekey => ({ networkId, isUnanswered: true }));
  const network = NetworkService.getInstance(networkId);
  const rateLimit = new RateLimit();
  let hasTimedOut = false;
  const readRekey = async (address: string, index: number) => {
    const read = () => network.getNodeAccount(address, { holdings: false });
    const answer = await rateLimit.run(async () =>
      hasTimedOut ? undefined : withTimeLimit(read(), REQUEST_TIMEOUT_MS),
    );
    if (answer) rekeys[index] = { networkId, authAddress: answer.authAddress };
    else hasTimedOut = true;
  };
  await withTimeLimit(Promise.allSettled(addresses.map(readRekey)), TOTAL_TIMEOUT_MS);
  hasTimedOut = true;
  return rekeys;
}
