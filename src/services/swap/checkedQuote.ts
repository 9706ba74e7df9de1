import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { objectionTo } from './objections';
import { objectionToOutcome } from './rehearsal';
import { DEFAULT_SLIPPAGE, lessSlippage } from './slippage';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest, type SwapToken } from './types';

/** A quote whose transactions may be put before the user: the provider made them, and is not trusted. */
export async function getCheckedQuote(
  networkId: NetworkId,
  request: SwapQuoteRequest,
): Promise<SwapQuote> {
  const [quote, { firstValid }] = await Promise.all([
    SwapService.getProvider(networkId).getQuote(request),
    NetworkService.getInstance(networkId).getSuggestedParams(),
  ]);
  const wanted = { ...request, networkId, round: BigInt(firstValid) };
  const isLoose = !keepsTolerance(quote, request.slippageTolerance);
  if (isLoose) refuseFor('it could bring less than your slippage tolerance allows', networkId);
  refuseFor(objectionTo(quote.unsignedTransactions, wanted), networkId);
  return quote;
}

/** A provider counts in floating point, and rounds as it likes. */
const ROUNDING = 1_000_000n;

function keepsTolerance(quote: SwapQuote, percent = DEFAULT_SLIPPAGE): boolean {
  const least = lessSlippage(BigInt(quote.outputAmount), percent);
  return BigInt(quote.minimumOutputAmount) >= least - least / ROUNDING - 1n;
}

/** The last check before the review. Not for every quote: people look at prices of what they don't have. */
export async function rehearseSwap(
  networkId: NetworkId,
  request: SwapQuoteRequest,
  quote: SwapQuote,
  { input, output }: Record<'input' | 'output', SwapToken>,
): Promise<void> {
  const decimalsOf = ({ id }: SwapToken) =>
    NetworkService.getInstance(networkId).getDecimals(id, request.userAddress);
  const [objection, inputDecimals, outputDecimals] = await Promise.all([
    objectionToOutcome(quote, { ...request, networkId }),
    decimalsOf(input),
    decimalsOf(output),
  ]);
  refuseFor(objection, networkId);
  // With other decimals a little looks like a lot, or a lot like a little
  if (inputDecimals !== input.decimals)
    refuseFor('you could pay another amount than you entered', networkId);
  if (outputDecimals !== output.decimals)
    refuseFor('you could get another amount than is shown', networkId);
}

function refuseFor(objection: string | undefined, networkId: NetworkId): void {
  if (objection)
    throw new SwapServiceError(
      `This swap was refused for your safety: ${objection}. Nothing was sent.`,
      SwapService.getProviderInfo(networkId).provider,
    );
}
