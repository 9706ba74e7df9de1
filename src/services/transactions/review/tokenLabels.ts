import { LodanApiService } from '@/services/network/api/lodan';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type { Token, TransactionSummaryItem } from './types';

export interface TokenLabel {
  symbol: string;
  decimals: number;
}

export type MovedTokens = Pick<TransactionSummaryItem, 'details' | 'risks' | 'networkId' | 'from'>;

export type TokenLabels = ReadonlyMap<string, TokenLabel>;

export const tokenKey = ({ kind, id }: Token, networkId?: NetworkId) =>
  `${networkId} ${kind} ${id}`;

/**
 * Reads the labels of all tokens in the transactions. If a label can't be read, it is missing in the result, and
 * amounts are shown in base units instead of with guessed decimals.
 */
export async function readTokenLabels(items: readonly MovedTokens[]): Promise<TokenLabels> {
  const readings = new Map<string, () => Promise<TokenLabel | undefined>>();
  for (const { networkId, from, ...moved } of items)
    for (const token of networkId ? tokensOf(moved) : [])
      readings.set(tokenKey(token, networkId), () => readTokenLabel(token, networkId!, from));
  const labels = await Promise.all(
    Array.from(readings, async ([key, read]) => [key, await read()] as const),
  );
  return new Map(labels.flatMap(([key, label]) => (label ? [[key, label]] : [])));
}

const tokensOf = ({ details, risks }: Pick<MovedTokens, 'details' | 'risks'>): Token[] =>
  [...details.map(({ value }) => value), ...risks.map((risk) => risk.amount)]
    .flatMap((value) => (typeof value === 'object' && 'token' in value ? value.token : []))
    .filter(({ kind }) => kind !== 'native');

/** Undefined if the symbol or the decimals can't be read. */
export async function readTokenLabel({ kind, id }: Token, networkId: NetworkId, sender: string) {
  const network = NetworkService.getInstance(networkId);
  const decimals = await network.getDecimals(id, sender);
  const symbol = await (kind === 'asa' ? readUnit(network, id) : readSymbol(id));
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
