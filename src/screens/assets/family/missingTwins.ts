import { NetworkId } from '@/services/network/networks';
import type { MappedToken, MultiNetworkBalance, TokenMapping } from '@/services/network/types';
import { findHolding } from '@/screens/assets/findHolding';

/** The forms in which ALGO and USDC cross to the Zun network. The bridge's other assets are not offered there. */
const offeredOnZun = [302189, 302190];

/** The twins of an asset that the account could hold too, once it opts in. */
export function missingTwins(
  mapping: TokenMapping | undefined,
  balance: MultiNetworkBalance,
): MappedToken[] {
  const offered = (mapping?.tokens ?? []).filter(
    ({ networkId, assetId }) =>
      assetId !== 0 &&
      // Of a network that did not answer nobody knows what is missing
      balance.sourceNetworks.includes(networkId) &&
      (networkId === NetworkId.ALGORAND_MAINNET || offeredOnZun.includes(assetId)) &&
      // One that belongs to two families stands in the row of the other one
      !findHolding(balance, assetId, networkId),
  );
  const on = (id: NetworkId) => offered.filter(({ networkId }) => networkId === id);
  return [...on(NetworkId.ALGORAND_MAINNET), ...on(NetworkId.ZUN_MAINNET)];
}
