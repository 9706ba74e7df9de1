import { holdingOf } from '@/screens/swap/tokens/tokenList';
import { readBalance } from '@/screens/swap/tokens/useSwapBalance';
import type { NetworkId } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapToken } from '@/services/swap/types';

/** What is paid and what is received. Ids mean something on one network only. */
export interface TokenPair {
  networkId: NetworkId;
  input?: SwapToken;
  output?: SwapToken;
  /** The provider named no token at all: it could not be reached. */
  isSilent?: boolean;
}

/** The asset that the screen was opened for, against the coin. */
export async function firstPair(networkId: NetworkId, assetId?: number): Promise<TokenPair> {
  const provider = SwapService.getProvider(networkId);
  // Not asked again for each token: an attempt that fails takes seconds
  if ((await provider.getTokens()).length === 0) return { networkId, isSilent: true };
  const input = assetId === undefined ? undefined : await provider.getTokenById(assetId);
  const output = assetId === 0 ? undefined : await provider.getTokenById(0);
  return { networkId, input, output };
}

/** The same tokens on another network, as far as they have twins there. */
export async function twinPair(
  pair: TokenPair,
  networkId: NetworkId,
  address: string,
): Promise<TokenPair> {
  const provider = SwapService.getProvider(networkId);
  const isSilent = (await provider.getTokens()).length === 0;

  async function twinOf(token?: SwapToken): Promise<SwapToken | undefined> {
    const mapping =
      token && TokenMappingService.getInstance().getMappingForToken(token.id, pair.networkId);
    const twins = mapping?.tokens.filter((twin) => twin.networkId === networkId) ?? [];
    if (twins.length === 0) return undefined;
    const balance = twins.length > 1 ? await readBalance(address, networkId) : undefined;
    const held = (id: number) => holdingOf(balance, id)?.amount ?? 0n;
    const {
      assetId: id,
      symbol,
      decimals,
    } = twins.reduce((best, twin) => (held(twin.assetId) > held(best.assetId) ? twin : best));
    const listed = isSilent ? undefined : await provider.getTokenById(id);
    return listed ?? { id, symbol, name: symbol, decimals };
  }

  const [input, output] = await Promise.all([twinOf(pair.input), twinOf(pair.output)]);
  // Two forms of one token have the same twin
  return { networkId, isSilent, input, output: output?.id === input?.id ? undefined : output };
}
