import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { objectionTo } from './objections';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest } from './types';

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
  const objection = objectionTo(quote.unsignedTransactions, wanted);
  if (objection)
    throw new SwapServiceError(
      `This swap was refused for your safety: ${objection}. Nothing was signed.`,
      SwapService.getProviderInfo(networkId).provider,
    );
  return quote;
}
