import { NetworkId } from '@/services/network/networks';
import type { MappedToken, MultiNetworkAssetBalance, TokenMapping } from '@/services/network/types';

/** The forms in which ALGO and USDC cross to the Zun network. The bridge's other assets are not offered there. */
const offeredOnZun = [302189, 302190];

/** The twins of an asset that the account could hold too, once it opts in. */
export function missingTwins(
  { sourceBalances }: MultiNetworkAssetBalance,
  mapping: TokenMapping | undefined,
  answered: readonly NetworkId[],
): MappedToken[] {
  const offered = (mapping?.tokens ?? []).filter(
    ({ networkId, assetId }) =>
      assetId !== 0 &&
      // Of a network that did not answer nobody knows what is missing
      answered.includes(networkId) &&
      (networkId === NetworkId.ALGORAND_MAINNET || offeredOnZun.includes(assetId)) &&
      !sourceBalances.some(
        (source) => source.networkId === networkId && source.balance.assetId === assetId,
      ),
  );
  const on = (id: NetworkId) => offered.filter(({ networkId }) => networkId === id);
  return [...on(NetworkId.ALGORAND_MAINNET), ...on(NetworkId.ZUN_MAINNET)];
}
