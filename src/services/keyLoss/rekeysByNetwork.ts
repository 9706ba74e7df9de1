import type { NetworkId } from '@/services/network/networks';
import { RateLimit } from '@/services/network/node/rateLimit';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { readAuthAddress } from '@/services/secure/signers';

/** Who signs for an address on one network. */
export interface NetworkRekey {
  networkId: NetworkId;
  /** Absent where the address signs for itself. */
  authAddress?: string;
  /** The network gave no answer while somebody waited for a question. */
  isSilent?: true;
}

/** For one answer. A network that takes longer is asked nothing more. */
const PATIENCE = 5_000;
/** For all answers together: nodes take some fifty questions a second, and a wallet may have hundreds. */
const LONGEST_WAIT = 15_000;

/** Never fails. An address can be rekeyed on one network and not on the other. */
export const readRekeys = async (address: string, networkIds: readonly NetworkId[]) =>
  (await readManyRekeys([address], networkIds))[0]!;

/** The same for each of the addresses. */
export async function readManyRekeys(
  addresses: readonly string[],
  networkIds: readonly NetworkId[],
): Promise<NetworkRekey[][]> {
  const answers = await Promise.all(networkIds.map((id) => askNetwork(id, addresses)));
  return addresses.map((_, i) => answers.map((rekeys) => rekeys[i]!));
}

async function askNetwork(
  networkId: NetworkId,
  addresses: readonly string[],
): Promise<NetworkRekey[]> {
  const rekeys = addresses.map((): NetworkRekey => ({ networkId, isSilent: true }));
  const pace = new RateLimit();
  let isOver = false;
  const ask = async (address: string, place: number) => {
    const read = async () => ({ authAddress: await readAuthAddress(address, networkId) });
    const answer = await pace.run(async () =>
      isOver ? undefined : withTimeLimit(read(), PATIENCE),
    );
    if (answer) rekeys[place] = { networkId, ...answer };
    else isOver = true;
  };
  await withTimeLimit(Promise.allSettled(addresses.map(ask)), LONGEST_WAIT);
  isOver = true;
  return rekeys;
}
