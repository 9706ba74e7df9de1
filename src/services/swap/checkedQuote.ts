import type { NetworkId } from '@/services/network/networks';
import { findObjection } from './objections';
import { DEFAULT_SLIPPAGE, minimumAfterSlippage } from './slippage';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest } from './types';

/** Gets a quote and checks its transactions, as the provider isn't trusted. Rejects if they do more than the swap. */
export async function getCheckedQuote(
  networkId: NetworkId,
  request: SwapQuoteRequest,
): Promise<SwapQuote> {
  const quote = await SwapService.getProvider(networkId).getQuote(request);
  if (!isWithinTolerance(quote, request.slippageTolerance))
    refuseSwap('it could bring less than your slippage tolerance allows', networkId);
  const objection = findObjection(quote.unsignedTransactions, { ...request, networkId });
  if (objection) refuseSwap(objection, networkId);
  return quote;
}

/** Providers calculate in floating point, so the minimum may differ by one millionth and one base unit. */
const ROUNDING = 1_000_000n;

function isWithinTolerance(quote: SwapQuote, percent = DEFAULT_SLIPPAGE): boolean {
  const required = minimumAfterSlippage(BigInt(quote.outputAmount), percent);
  const promised = BigInt(quote.minimumOutputAmount);
  return promised > 0n && promised >= required - required / ROUNDING - 1n;
}

export function refuseSwap(objection: string, networkId: NetworkId): never {
  throw new SwapServiceError(
    `This swap was refused for your safety: ${objection}. Nothing was sent.`,
    SwapService.getProviderInfo(networkId).provider,
  );
}
