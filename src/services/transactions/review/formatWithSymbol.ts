import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { formatExactAmount, formatExactCoins, formatMinimum } from '@/utils/numbers/formatting';
import { tokenKey, type TokenLabels } from './tokenLabels';
import type { Nft, Token, TokenAmount } from './types';

/** Applications use the largest possible numbers for "without limit". No token has that many units. */
const UNLIMITED = 2n ** 255n;

/** The exact amount with its symbol, or in base units if the token's label isn't known. */
export function formatWithSymbol(
  { amount, token }: TokenAmount,
  labels: TokenLabels,
  networkId?: NetworkId,
): string {
  if (token.kind === 'native') return formatCoinsWithSymbol(amount, networkId);
  const label = labels.get(tokenKey(token, networkId));
  if (amount >= UNLIMITED) return `Any amount of ${label?.symbol ?? formatId(token)}`;
  if (!label) return `${formatExactAmount(amount, 0)} base units of ${formatId(token)}`;
  return `${formatExactAmount(amount, label.decimals)} ${label.symbol}`;
}

/** As exact, but without zeros at the end. */
export const formatSumWithSymbol: typeof formatWithSymbol = (sum, labels, networkId) =>
  sum.token.kind === 'native' && networkId
    ? formatCoinsWithSymbol(sum.amount, networkId, formatExactCoins)
    : formatWithSymbol(sum, labels, networkId);

/** Shorter, and rounded down, for the least that the account gets. */
export function formatMinimumWithSymbol(
  minimum: TokenAmount,
  labels: TokenLabels,
  networkId?: NetworkId,
): string {
  const { amount, token } = minimum;
  if (token.kind === 'native' && networkId)
    return formatCoinsWithSymbol(formatMinimum(amount, 6), networkId);
  const label = labels.get(tokenKey(token, networkId));
  if (!label) return formatWithSymbol(minimum, labels, networkId);
  return `${formatMinimum(amount, label.decimals)} ${label.symbol}`;
}

/** For a transaction that closes a balance, and so contains no amount. */
export function formatWholeBalance(
  { token }: TokenAmount,
  labels: TokenLabels,
  networkId?: NetworkId,
): string {
  const symbol =
    token.kind === 'native'
      ? networkId && getNetworkConfig(networkId).currency
      : labels.get(tokenKey(token, networkId))?.symbol;
  return symbol ? `All your ${symbol}` : `All of ${formatId(token)}`;
}

/** An asset and a token's contract can have the same id. */
const formatId = ({ kind, id }: Token): string => `${kind === 'asa' ? 'asset' : 'token'} ${id}`;

export const formatNft = ({ contractId, tokenId }: Nft): string =>
  tokenId === undefined
    ? `All your NFTs of collection ${contractId}`
    : `NFT #${tokenId} of collection ${contractId}`;
