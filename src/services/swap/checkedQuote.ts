import type { NetworkId } from '@/services/network/networks';
import { findObjection } from './objections';
import { DEFAULT_SLIPPAGE, FEW_UNITS, minimumAfterSlippage } from './slippage';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest } from './types';

/**
 * Gets a quote and checks its transactions, as the provider isn't trusted. Rejects if they do more than the swap. The
 * minimum output is at least what the tolerance allows, whatever the provider promises, and the guards enforce it.
 */
export async function getCheckedQuote(
  networkId: NetworkId,
  request: SwapQuoteRequest,
): Promise<SwapQuote> {
  const quote = await SwapService.getProvider(networkId).getQuote(request);
  const minimum = minimumOf(quote, request.slippageTolerance);
  if (minimum === 0n) refuseSwap('it would bring you nothing', networkId);
  const objection = findObjection(quote.unsignedTransactions, { ...request, networkId });
  if (objection) refuseSwap(objection, networkId);
  return { ...quote, minimumOutputAmount: String(minimum) };
}

/**
 * Providers calculate in floating point, so their minimum may be lower by one millionth and one base unit. It must be
 * accepted then, because some pay out exactly their minimum.
 */
const ROUNDING = 1_000_000n;

function minimumOf(quote: SwapQuote, percent = DEFAULT_SLIPPAGE): bigint {
  const required = minimumAfterSlippage(BigInt(quote.outputAmount), percent);
  const promised = BigInt(quote.minimumOutputAmount);
  const rounding = required < FEW_UNITS ? 0n : required / ROUNDING + 1n;
  return promised >= required - rounding ? promised : required;
}

export function refuseSwap(objection: string, networkId: NetworkId): never {
  throw new SwapServiceError(
    `This swap was refused for your safety: ${objection}. Nothing was sent.`,
    SwapService.getProviderInfo(networkId).provider,
  );
}
