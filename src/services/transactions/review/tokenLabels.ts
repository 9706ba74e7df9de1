import { LodanApiService } from '@/services/network/api/lodan';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { Token, TransactionSummaryItem } from './types';

/** On a slow network, the three requests for an ARC-200 token's decimals take up to this time. */
const TIMEOUT_MS = 30_000;

export interface TokenLabel {
  symbol: string;
  decimals: number;
}

type MovedTokens = Pick<
  TransactionSummaryItem,
  'details' | 'risks' | 'networkId' | 'from' | 'isOwn'
>;

export type TokenLabels = ReadonlyMap<string, TokenLabel>;

export const tokenKey = ({ kind, id }: Token, networkId?: NetworkId) =>
  `${networkId} ${kind} ${id}`;

/**
 * Each token in the transactions once, by its key. An account is named with it, as ARC-200 tokens tell their decimals
 * only to one with coins. The user's own comes last and so counts: a dApp could add one without coins to hide the token.
 */
export const findMovedTokens = (items: readonly MovedTokens[]) =>
  new Map(
    [...items]
      .sort((a, b) => Number(a.isOwn) - Number(b.isOwn))
      .flatMap(({ networkId, from, ...moved }) =>
        networkId
          ? tokensOf(moved).map(
              (token) => [tokenKey(token, networkId), { token, networkId, from }] as const,
            )
          : [],
      ),
  );

/**
 * Reads the labels of all tokens in the transactions. If a label can't be read in time, it is missing in the result, and
 * amounts are shown in base units instead of with guessed decimals.
 */
export async function readTokenLabels(items: readonly MovedTokens[]): Promise<TokenLabels> {
  const labels = await Promise.all(
    Array.from(findMovedTokens(items), async ([key, { token, networkId, from }]) => {
      const label = await withTimeLimit(readTokenLabel(token, networkId, from), TIMEOUT_MS);
      return label ? [[key, label] as const] : [];
    }),
  );
  return new Map(labels.flat());
}

const tokensOf = ({ details, risks }: Pick<MovedTokens, 'details' | 'risks'>): Token[] =>
  [...details.map(({ value }) => value), ...risks.map((risk) => risk.amount)]
    .flatMap((value) => (typeof value === 'object' && 'token' in value ? value.token : []))
    .filter(({ kind }) => kind !== 'native');

/** Undefined if the symbol or the decimals can't be read. */
export async function readTokenLabel({ kind, id }: Token, networkId: NetworkId, sender: string) {
  const network = NetworkService.getInstance(networkId);
  const [decimals, symbol] = await Promise.all([
    network.getDecimals(id, sender),
    kind === 'asa' ? readUnit(network, id) : readSymbol(id),
  ]);
  if (decimals === undefined || symbol === undefined) return undefined;
  return { symbol: disambiguateSymbol(symbol, id, networkId), decimals };
}

async function readUnit(network: NetworkService, assetId: number): Promise<string> {
  const parameters = await network.getAssetParameters([assetId]);
  return symbolOf(parameters.get(assetId) ?? {}, `#${assetId}`);
}

async function readSymbol(contractId: number): Promise<string | undefined> {
  try {
    const { tokens } = await LodanApiService.getInstance().getArc200TokensMetadata([contractId]);
    return tokens.find((token) => token.contractId === contractId)?.symbol;
  } catch (error) {
    console.warn('Failed to read a token of a transaction:', error);
    return undefined;
  }
}
