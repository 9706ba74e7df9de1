import { NetworkId } from '@/services/network/networks';
import type { MappedToken, MultiNetworkBalance, TokenMapping } from '@/services/network/types';
import { findSourceBalance } from '@/screens/assets/findInBalance';

/** The bridged forms of ALGO and USDC on the Zun network. The bridge's other assets are not offered there. */
const offeredOnZun = [302189, 302190];

/** The twins of an asset that the account could hold too, once it opts in. */
export function missingTwins(
  mapping: TokenMapping | undefined,
  balance: MultiNetworkBalance,
): MappedToken[] {
  const offered = (mapping?.tokens ?? []).filter(
    ({ networkId, assetId }) =>
      assetId !== 0 &&
      // If a network did not respond, it isn't known what the account holds there
      balance.sourceNetworks.includes(networkId) &&
      (networkId === NetworkId.ALGORAND_MAINNET || offeredOnZun.includes(assetId)) &&
      // An asset of two families may be in the row of the other family
      !findSourceBalance(balance, assetId, networkId),
  );
  const onNetwork = (id: NetworkId) => offered.filter(({ networkId }) => networkId === id);
  return [...onNetwork(NetworkId.ALGORAND_MAINNET), ...onNetwork(NetworkId.ZUN_MAINNET)];
}
