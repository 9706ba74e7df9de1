import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import {
  getNetworkConfig,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import { formatExactAmount, formatNativeBalance } from '@/utils/numbers/formatting';
import type { SendAssetOption } from './assetOptions';
import type { Draft } from './draft';
import type { SendForm } from './sendForm';

const COIN_DECIMALS = 6;

export function titleOf(
  { token: { nft, requested } }: SendForm,
  selected?: SendAssetOption,
): string {
  if (nft) return 'Send NFT';
  return requested?.assetId ? `Send ${requested.name ?? selected?.symbol ?? ''}`.trim() : 'Send';
}

/** Symbol and decimals for the amount field, also while no asset is selected yet. */
export function describeAsset(
  { token: { requested }, networkId }: SendForm,
  selected?: SendAssetOption,
) {
  if (selected) return selected;
  return requested?.assetId
    ? { symbol: symbolOf(requested, 'Token'), decimals: 0 }
    : { symbol: getNetworkConfig(networkId).nativeToken, decimals: COIN_DECIMALS };
}

/** If the recipient's link or code is for another network than the one on which the payment would be made. */
export function describeOtherNetwork(
  { recipient, token: { nft } }: SendForm,
  selected?: SendAssetOption,
): string | undefined {
  const wanted = recipient.known?.networkId;
  const networkId = nft?.networkId ?? selected?.networkId;
  if (!wanted || !networkId || wanted === networkId) return undefined;
  const what = selected?.symbol ?? 'this NFT';
  return `The recipient asks for a payment on ${getNetworkDisplayName(wanted)}, but ${what} is on ${getNetworkDisplayName(networkId)}.`;
}

/** The most that can be sent. For a coin, the fee and the minimum balance are subtracted. */
export function maxAmount({ option, fee }: Pick<Draft, 'option' | 'fee'>): bigint {
  if (!option) return 0n;
  const { assetId, balance, minBalance = 0n } = option;
  const max = assetId === 0 ? balance - minBalance - fee : balance;
  return max > 0n ? max : 0n;
}

/** The lines that show the fee and the total. Empty while the fee is unknown. */
export function feeLines({ nft, option, amount, fee }: Draft, networkId: NetworkId): string[] {
  if (fee === 0n) return [];
  const network = nft?.networkId ?? option?.networkId ?? networkId;
  const lines = [`Estimated Fee: ${formatCoinsWithSymbol(fee, network, formatNativeBalance)}`];
  const exactFee = formatCoinsWithSymbol(fee, network);
  if (nft) return [...lines, `NFT Transfer + Fee: ${exactFee}`];
  if (!amount || !option) return lines;
  const { assetId, decimals, symbol } = option;
  if (assetId === 0) return [...lines, `Total: ${formatCoinsWithSymbol(amount + fee, network)}`];
  const tokens = `Amount: ${formatExactAmount(amount, decimals)} ${symbol} (ID: ${assetId})`;
  return [...lines, `${tokens} + Fee: ${exactFee}`];
}
