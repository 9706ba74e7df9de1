import { findHolding } from '@/screens/swap/tokens/tokenList';
import { readBalance } from '@/screens/swap/tokens/useSwapBalance';
import type { NetworkId } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapToken } from '@/services/swap/types';

/** The token to pay with and the token to receive. Their ids are only valid on this network. */
export interface TokenPair {
  networkId: NetworkId;
  input?: SwapToken;
  output?: SwapToken;
  /** The provider returned no tokens, which it only does when it can't be reached. */
  isProviderDown?: boolean;
}

/** The asset that the screen was opened for, and the coin. */
export async function initialPair(networkId: NetworkId, assetId?: number): Promise<TokenPair> {
  const provider = SwapService.getProvider(networkId);
  // Checked first, because each further request would take seconds to fail
  if ((await provider.getTokens()).length === 0) return { networkId, isProviderDown: true };
  const input = assetId === undefined ? undefined : await provider.getTokenById(assetId);
  const output = assetId === 0 ? undefined : await provider.getTokenById(0);
  return { networkId, input, output };
}

/** The twins of both tokens on another network, as far as they exist. */
export async function findTwinPair(
  pair: TokenPair,
  networkId: NetworkId,
  address: string,
): Promise<TokenPair> {
  const provider = SwapService.getProvider(networkId);
  const isProviderDown = (await provider.getTokens()).length === 0;

  async function findTwin(token?: SwapToken): Promise<SwapToken | undefined> {
    const mapping =
      token && TokenMappingService.getInstance().getMappingForToken(token.id, pair.networkId);
    const twins = mapping?.tokens.filter((twin) => twin.networkId === networkId) ?? [];
    if (twins.length === 0) return undefined;
    const balance = twins.length > 1 ? await readBalance(address, networkId) : undefined;
    const heldAmount = (id: number) => findHolding(balance, id)?.amount ?? 0n;
    const {
      assetId: id,
      symbol,
      decimals,
    } = twins.reduce((best, twin) =>
      heldAmount(twin.assetId) > heldAmount(best.assetId) ? twin : best,
    );
    const listed = isProviderDown ? undefined : await provider.getTokenById(id);
    return listed ?? { id, symbol, name: symbol, decimals };
  }

  const [input, output] = await Promise.all([findTwin(pair.input), findTwin(pair.output)]);
  // Two tokens of the same mapping have the same twin
  return {
    networkId,
    isProviderDown,
    input,
    output: output?.id === input?.id ? undefined : output,
  };
}
