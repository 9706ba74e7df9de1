import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { formatCoins } from '@/utils/numbers/formatting';
import { tokenKey, type TokenLabels } from './tokenLabels';
import type { Nft, TokenAmount } from './types';

/** Applications ask for the largest numbers there are when they mean "without limit". No token has as many. */
const UNLIMITED = 2n ** 255n;

export const writeCoins = (amount: bigint, networkId?: NetworkId): string =>
  `${formatCoins(amount)} ${networkId ? getNetworkConfig(networkId).currency : 'TOKEN'}`;

/** All digits of an amount with its symbol or, while the token is not known, its base units. */
export function writeAmount(
  { amount, token }: TokenAmount,
  labels: TokenLabels,
  networkId?: NetworkId,
): string {
  if (token.kind === 'native') return writeCoins(amount, networkId);
  const label = labels.get(tokenKey(token, networkId));
  if (amount >= UNLIMITED) return `Any amount of ${label?.symbol ?? `token ${token.id}`}`;
  if (!label) return `${amount} base units of asset ${token.id}`;
  return `${toTypedText(amount, label.decimals)} ${label.symbol}`;
}

/** For what a closing transaction moves, which no amount in it tells. */
export function writeAll(
  { token }: TokenAmount,
  labels: TokenLabels,
  networkId?: NetworkId,
): string {
  const symbol =
    token.kind === 'native'
      ? networkId && getNetworkConfig(networkId).currency
      : labels.get(tokenKey(token, networkId))?.symbol;
  return symbol ? `All your ${symbol}` : `All of asset ${token.id}`;
}

export const writeNft = ({ contractId, tokenId }: Nft): string =>
  tokenId === undefined
    ? `All your NFTs of collection ${contractId}`
    : `NFT #${tokenId} of collection ${contractId}`;
