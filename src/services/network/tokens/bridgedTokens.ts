import { bridge } from '@/platform/environment';
import { ARAMID_TOKEN_MAPPINGS, ZUN_ARC200_TOKEN_MAPPINGS } from './bridgeTables';
import type { NetworkId } from '@/services/network/networks';
import type { MappedToken, TokenMapping } from '@/services/network/types';

const keyOf = (token: { name: string; symbol: string }) => `${token.name}-${token.symbol}`;

/** Makes one mapping of all assets that the bridge knows under the same name and symbol. */
export function convertAramidMappingsToTokenMappings(): TokenMapping[] {
  const families = new Map<string, MappedToken[]>();
  for (const { source, destination } of ARAMID_TOKEN_MAPPINGS) {
    const family = families.get(keyOf(source)) ?? [];
    families.set(keyOf(source), family);
    join(family, 'algorand-mainnet', source);
    join(family, 'zun-mainnet', destination);
  }
  for (const token of ZUN_ARC200_TOKEN_MAPPINGS) {
    const family = families.get(keyOf(token));
    if (family && token.arc200TokenId) {
      join(family, 'zun-mainnet', { ...token, assetId: token.arc200TokenId });
    }
  }
  return [...families].map(([key, tokens]) => {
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
  if (family.some((token) => token.networkId === networkId && token.assetId === assetId)) return;
  family.push({ networkId, assetId, symbol, decimals });
}
