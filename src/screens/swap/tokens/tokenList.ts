import { amountText, toWholeTokens } from '@/screens/swap/swapTexts';
import { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';
import type { SwapToken } from '@/services/swap/types';

export interface SwapTokenWithBalance extends SwapToken {
  /** Base units. */
  balance: string;
  balanceFormatted: string;
  /** The value of the whole balance, with two decimals. */
  usdValue?: string;
}

type Holding = Pick<AssetBalance, 'amount' | 'decimals' | 'decimalsUnknown' | 'usdValue'>;

const USDC_IDS: Record<NetworkId, number> = {
  [NetworkId.ZUN_MAINNET]: 302190,
  [NetworkId.ALGORAND_MAINNET]: 31566704,
};

/** The coin is identified by its id 0, not by its symbol, because anybody can create a token called "ZUN". */
export function findHolding(balance: AccountBalance | undefined, id: number): Holding | undefined {
  if (id !== 0 || !balance) return balance?.assets.find(({ assetId }) => assetId === id);
  const price = balance.zunPrice || balance.algoPrice;
  return { amount: balance.amount, decimals: 6, usdValue: price ? String(price) : undefined };
}

/** Undefined if the amount is unknown, because the service for ARC-200 balances did not respond. */
export const heldAmount = (balance: AccountBalance, id: number): bigint | undefined =>
  findHolding(balance, id)?.amount ?? (balance.lacksTokens ? undefined : 0n);

/** Replaces the provider's decimals by the chain's. With wrong ones, a multiple of the typed amount could be sold. */
export const withChainDecimals = (token: SwapToken, holding?: Holding): SwapToken =>
  holding && !holding.decimalsUnknown && holding.decimals !== token.decimals
    ? { ...token, decimals: holding.decimals }
    : token;

/** The order is: the coin, USDC, the held tokens by their amount in base units, all others by symbol. */
export function listTokens(
  tokens: readonly SwapToken[],
  balance: AccountBalance,
  options: { networkId: NetworkId; excludeTokenId?: number; ownedOnly?: boolean },
): SwapTokenWithBalance[] {
  const holdings = new Map<number, Holding | undefined>(
    balance.assets.map((row) => [row.assetId, row]),
  );
  holdings.set(0, findHolding(balance, 0));
  const amountOf = ({ id }: SwapToken) => holdings.get(id)?.amount ?? 0n;
  const rank = ({ id }: SwapToken) => (id === 0 ? 0 : id === USDC_IDS[options.networkId] ? 1 : 2);
  const { compare } = new Intl.Collator();
  return tokens
    .filter((token) => token.id !== options.excludeTokenId)
    .filter((token) => !options.ownedOnly || amountOf(token) > 0n)
    .sort(
      (a, b) =>
        rank(a) - rank(b) ||
        Number(amountOf(b) - amountOf(a)) ||
        (amountOf(a) > 0n ? 0 : compare(a.symbol, b.symbol)),
    )
    .map((token) => withBalance(token, holdings.get(token.id)));
}

function withBalance(listed: SwapToken, holding?: Holding): SwapTokenWithBalance {
  const token = withChainDecimals(listed, holding);
  if (!holding) return { ...token, balance: '0', balanceFormatted: '0' };
  const { amount, usdValue: price } = holding;
  return {
    ...token,
    balance: String(amount),
    balanceFormatted: amountText(amount, token.decimals),
    usdValue: price
      ? (toWholeTokens(amount, token.decimals) * Number(price)).toFixed(2)
      : undefined,
  };
}

export function searchTokens<Token extends SwapToken>(tokens: Token[], search: string): Token[] {
  if (!search.trim()) return tokens;
  const wanted = search.toLowerCase();
  return tokens.filter(({ symbol, name, id }) =>
    [symbol, name, String(id)].some((text) => text.toLowerCase().includes(wanted)),
  );
}
