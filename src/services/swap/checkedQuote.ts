import type { NetworkId } from '@/services/network/networks';
import { objectionTo } from './objections';
import { DEFAULT_SLIPPAGE, lessSlippage } from './slippage';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest } from './types';

/** A quote whose transactions may be put before the user: the provider made them, and is not trusted. */
export async function getCheckedQuote(
  networkId: NetworkId,
  request: SwapQuoteRequest,
): Promise<SwapQuote> {
  const quote = await SwapService.getProvider(networkId).getQuote(request);
  const isLoose = !keepsTolerance(quote, request.slippageTolerance);
  if (isLoose) refuseFor('it could bring less than your slippage tolerance allows', networkId);
  const objection = objectionTo(quote.unsignedTransactions, { ...request, networkId });
  if (objection) refuseFor(objection, networkId);
  return quote;
}

/** A provider counts in floating point, and rounds as it likes. */
const ROUNDING = 1_000_000n;

function keepsTolerance(quote: SwapQuote, percent = DEFAULT_SLIPPAGE): boolean {
  const least = lessSlippage(BigInt(quote.outputAmount), percent);
  const promised = BigInt(quote.minimumOutputAmount);
  return promised > 0n && promised >= least - least / ROUNDING - 1n;
}

export function refuseFor(objection: string, networkId: NetworkId): never {
  throw new SwapServiceError(
    `This swap was refused for your safety: ${objection}. Nothing was sent.`,
    SwapService.getProviderInfo(networkId).provider,
  );
}
