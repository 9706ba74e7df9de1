/*
 * Derives two views from the bridge's tables: mappings that group the twins of both networks, and
 * a lookup of decimals and asset type by network and id. The mappings are built anew on each call,
 * while the lookup is built once, on first use, and then kept.
 */
import { bridge } from '@/platform/environment';
import { ARAMID_TOKEN_MAPPINGS, ZUN_ARC200_TOKEN_MAPPINGS } from './bridgeTables';
import type { NetworkId } from '@/services/network/networks';
import type { AssetBalance, MappedToken, TokenMapping } from '@/services/network/types';

/**
 * Compared exactly. "Aramid ALGO-aAlgo" is not the source key "Aramid ALGO-ALGO", so ARC-200 token
 * 413153 joins no mapping.
 */
const keyOf = (token: { name: string; symbol: string }) => `${token.name}-${token.symbol}`;

/** Creates one mapping for all of the bridge's assets with the same name and symbol. */
export function convertAramidMappingsToTokenMappings(): TokenMapping[] {
  const families = new Map<string, MappedToken[]>();
  // Both UNIT routes have the same key and lead to 40266690. Their family becomes 2591862562,
  // 40266690, 3121954282, and the loop below adds 420069.
  for (const { source, destination } of ARAMID_TOKEN_MAPPINGS) {
    const family = families.get(keyOf(source)) ?? [];
    families.set(keyOf(source), family);
    join(family, 'algorand-mainnet', source);
    join(family, 'zun-mainnet', destination);
  }
  for (const token of ZUN_ARC200_TOKEN_MAPPINGS) {
    // An ARC-200 token can join a family but never starts one.
    const family = families.get(keyOf(token));
    if (family && token.arc200TokenId) {
      join(family, 'zun-mainnet', { ...token, assetId: token.arc200TokenId });
    }
  }
  return [...families].map(([key, tokens]) => {
    // The first token is the source of the family's first route, so the list is never empty.
    const name = tokens[0]!.symbol;
    return {
      mappingId: key.toLowerCase().replace(/\s+/g, '-'),
      name,
      tokens,
      verified: true,
      bridgeInfo: { bridgeProvider: 'Aramid', bridgeUrl: bridge.website },
      metadata: { description: `Aramid bridge mapping for ${name}` },
    };
  });
}

function join(
  family: MappedToken[],
  networkId: NetworkId,
  { assetId, symbol, decimals }: Omit<MappedToken, 'networkId'>,
): void {
  // Routes can share a destination, which is listed once per family.
  if (family.some((token) => token.networkId === networkId && token.assetId === assetId)) return;
  family.push({ networkId, assetId, symbol, decimals });
}

type BridgedToken = Pick<AssetBalance, 'decimals' | 'assetType'>;

let bridged: Record<NetworkId, Map<number, BridgedToken>> | undefined;

/** The built-in data of one of the bridge's tokens, which no server can change. Undefined for other tokens. */
export function findBridgedToken(networkId: NetworkId, id: number): BridgedToken | undefined {
  return (bridged ??= listBridgedTokens())[networkId].get(id);
}

function listBridgedTokens() {
  const asset = ({ assetId, decimals }: Pick<MappedToken, 'assetId' | 'decimals'>) =>
    [assetId, { decimals, assetType: 'asa' }] as const;
  const sides = (side: 'source' | 'destination') =>
    ARAMID_TOKEN_MAPPINGS.map((route) => asset(route[side]));
  const contracts = ZUN_ARC200_TOKEN_MAPPINGS.flatMap(({ arc200TokenId, decimals }) =>
    arc200TokenId ? [[arc200TokenId, { decimals, assetType: 'arc200' }] as const] : [],
  );
  const assets = ZUN_ARC200_TOKEN_MAPPINGS.map(asset);
  // In a Map a later pair replaces an earlier one with the same id, so the contracts have the last
  // word.
  return {
    'algorand-mainnet': new Map<number, BridgedToken>(sides('source')),
    'zun-mainnet': new Map<number, BridgedToken>([
      ...sides('destination'),
      ...assets,
      ...contracts,
    ]),
  };
}
