import { amountText, inWholeTokens } from '@/screens/swap/swapTexts';
import { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';
import type { SwapToken } from '@/services/swap/types';

export interface SwapTokenWithBalance extends SwapToken {
  /** Base units. */
  balance: string;
  balanceFormatted: string;
  /** Of the whole holding, with two decimals. */
  usdValue?: string;
}

type Holding = Pick<AssetBalance, 'amount' | 'decimals' | 'decimalsUnknown' | 'usdValue'>;

/** Each network's USDC. */
const PINNED: Record<NetworkId, number> = {
  [NetworkId.ZUN_MAINNET]: 302190,
  [NetworkId.ALGORAND_MAINNET]: 31566704,
};

/** Only id 0 is the coin: anybody can call a token "ZUN". */
export function holdingOf(balance: AccountBalance | undefined, id: number): Holding | undefined {
  if (id !== 0 || !balance) return balance?.assets.find(({ assetId }) => assetId === id);
  const price = balance.zunPrice || balance.algoPrice;
  return { amount: balance.amount, decimals: 6, usdValue: price ? String(price) : undefined };
}

/** Nothing while nobody can tell: the node itself knows no tokens of contracts. */
export const heldOf = (balance: AccountBalance, id: number): bigint | undefined =>
  holdingOf(balance, id)?.amount ?? (balance.lacksTokens ? undefined : 0n);

/** A provider that named more decimals than the chain would have a multiple of the typed amount sold. */
export const asHeld = (token: SwapToken, holding?: Holding): SwapToken =>
  holding && !holding.decimalsUnknown && holding.decimals !== token.decimals
    ? { ...token, decimals: holding.decimals }
    : token;

/** The coin, the network's USDC, what is held by its base units, and the rest by symbol. */
export function listTokens(
  tokens: readonly SwapToken[],
  balance: AccountBalance,
  options: { networkId: NetworkId; excludeTokenId?: number; ownedOnly?: boolean },
): SwapTokenWithBalance[] {
  const holdings = new Map<number, Holding | undefined>(
    balance.assets.map((row) => [row.assetId, row]),
  );
  holdings.set(0, holdingOf(balance, 0));
  const amountOf = ({ id }: SwapToken) => holdings.get(id)?.amount ?? 0n;
  const rank = ({ id }: SwapToken) => (id === 0 ? 0 : id === PINNED[options.networkId] ? 1 : 2);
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
  const token = asHeld(listed, holding);
  if (!holding) return { ...token, balance: '0', balanceFormatted: '0' };
  const { amount, usdValue: price } = holding;
  return {
    ...token,
    balance: String(amount),
    balanceFormatted: amountText(amount, token.decimals),
    usdValue: price
      ? (inWholeTokens(amount, token.decimals) * Number(price)).toFixed(2)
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
