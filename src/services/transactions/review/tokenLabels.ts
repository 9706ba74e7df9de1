import { LodanApiService } from '@/services/network/api/lodan';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { Token, TransactionSummaryItem } from './types';

/** How amounts of a token are written. */
export interface TokenLabel {
  symbol: string;
  decimals: number;
}

export type MovedTokens = Pick<TransactionSummaryItem, 'amount' | 'risks' | 'networkId'>;

export type TokenLabels = ReadonlyMap<string, TokenLabel>;

export const tokenKey = ({ kind, id }: Token, networkId?: NetworkId) =>
  `${networkId} ${kind} ${id}`;

/**
 * The labels of all tokens that the transactions move. One that can't be found out is missing, and its amounts are
 * shown in base units: never with decimals that are a guess.
 */
export async function readTokenLabels(items: readonly MovedTokens[]): Promise<TokenLabels> {
  const labels = new Map<string, TokenLabel>();
  const networkIds = new Set(items.flatMap(({ networkId }) => networkId ?? []));
  await Promise.all(
    [...networkIds].map(async (networkId) => {
      const tokens = items.filter((item) => item.networkId === networkId).flatMap(tokensOf);
      const idsOf = (kind: Token['kind']) => [
        ...new Set(tokens.filter((token) => token.kind === kind).map(({ id }) => id)),
      ];
      const [assets, contracts] = await Promise.all([
        readAssets(networkId, idsOf('asa')),
        readContracts(networkId, idsOf('arc200')),
      ]);
      for (const [id, label] of assets) labels.set(tokenKey({ kind: 'asa', id }, networkId), label);
      for (const [id, label] of contracts)
        labels.set(tokenKey({ kind: 'arc200', id }, networkId), label);
    }),
  );
  return labels;
}

/** Of an asset or a contract, where only its id is known. */
export async function readTokenLabel(
  networkId: NetworkId,
  id: number,
): Promise<TokenLabel | undefined> {
  const [found = (await readAssets(networkId, [id]))[0]] = await readContracts(networkId, [id]);
  return found?.[1];
}

const tokensOf = ({ amount, risks }: MovedTokens): Token[] =>
  [amount, ...risks.map((risk) => risk.amount)].flatMap((moved) => moved?.token ?? []);

async function readAssets(networkId: NetworkId, ids: number[]): Promise<[number, TokenLabel][]> {
  const parameters = await NetworkService.getInstance(networkId).getAssetParameters(ids);
  return [...parameters].map(([id, { unitName, name, decimals }]) => [
    id,
    { symbol: unitName || name || `#${id}`, decimals },
  ]);
}

async function readContracts(networkId: NetworkId, ids: number[]): Promise<[number, TokenLabel][]> {
  if (ids.length === 0 || !getNetworkConfig(networkId).features.lodan) return [];
  try {
    const { tokens } = await LodanApiService.getInstance().getArc200TokensMetadata(ids);
    return tokens.map(({ contractId, symbol, decimals }) => [contractId, { symbol, decimals }]);
  } catch (error) {
    console.warn('Failed to read the tokens of a transaction:', error);
    return [];
  }
}
