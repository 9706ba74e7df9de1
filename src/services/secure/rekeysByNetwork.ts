import type { NetworkId } from '@/services/network/networks';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { readAuthAddress } from './signers';

/** Who signs for an address on one network. */
export interface NetworkRekey {
  networkId: NetworkId;
  /** Absent where the address signs for itself. */
  authAddress?: string;
  /** The network gave no answer while somebody waited for a question. */
  isSilent?: true;
}

const PATIENCE = 5_000;

/** Never fails. An address can be rekeyed on one network and not on the other. */
export function readRekeys(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<NetworkRekey[]> {
  return Promise.all(
    networkIds.map(async (networkId): Promise<NetworkRekey> => {
      const asking = readAuthAddress(address, networkId).then(
        (authAddress) => ({ networkId, authAddress }),
        () => undefined,
      );
      return (await withTimeLimit(asking, PATIENCE)) ?? { networkId, isSilent: true };
    }),
  );
}
