import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { formatNativeBalance } from '@/utils/numbers/formatting';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import type { SendAssetOption } from './assetOptions';
import type { Draft } from './draft';
import type { SendForm } from './sendForm';

const COIN_DECIMALS = 6;

export function titleOf({ nft, wanted }: SendForm, selected?: SendAssetOption): string {
  if (nft) return 'Send NFT';
  return wanted?.assetId ? `Send ${wanted.name ?? selected?.symbol ?? ''}`.trim() : 'Send';
}

/** Also before anything is selected. */
export function describeAsset({ wanted, networkId }: SendForm, selected?: SendAssetOption) {
  if (selected) return selected;
  return wanted?.assetId
    ? { symbol: wanted.name ?? 'Token', decimals: 0 }
    : { symbol: getNetworkConfig(networkId).nativeToken, decimals: COIN_DECIMALS };
}

/** The most that can be sent: of a coin, the fee and the minimum balance must be left. */
export function maxAmount({ option, fee }: Pick<Draft, 'option' | 'fee'>): bigint {
  if (!option) return 0n;
  const { assetId, balance, minBalance = 0n } = option;
  const max = assetId === 0 ? balance - minBalance - fee : balance;
  return max > 0n ? max : 0n;
}

const allDigits = (amount: bigint) =>
  formatNativeBalance(amount, undefined, { decimals: COIN_DECIMALS, showTrailingZeros: true });

/** What a payment costs, line by line; nothing while that isn't known. */
export function feeLines({ nft, option, amount, fee }: Draft, networkId: NetworkId): string[] {
  if (fee === 0n) return [];
  const coin = getNetworkConfig(nft?.networkId ?? option?.networkId ?? networkId).nativeToken;
  const lines = [`Estimated Fee: ${formatNativeBalance(fee)} ${coin}`];
  const exactFee = `${allDigits(fee)} ${coin}`;
  if (nft) return [...lines, `NFT Transfer + Fee: ${exactFee}`];
  if (!amount || !option) return lines;
  const { assetId, decimals, symbol } = option;
  if (assetId === 0) return [...lines, `Total: ${allDigits(amount + fee)} ${coin}`];
  const tokens = `Amount: ${toTypedText(amount, decimals)} ${symbol} (ID: ${assetId})`;
  return [...lines, `${tokens} + Fee: ${exactFee}`];
}
