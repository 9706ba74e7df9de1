import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { canBeReadAs, mayLookLatin, readLetters } from '@/utils/lookalikes';
import { ZUN_ARC200_TOKEN_MAPPINGS } from './bridgeTables';
import { TokenMappingService } from './tokenMapping';

/** The bridge's tokens on the Zun network, including those without a twin on Algorand. */
const bridgedIds = new Set(
  ZUN_ARC200_TOKEN_MAPPINGS.flatMap(({ assetId, arc200TokenId }) => [assetId, arc200TokenId]),
);

let cachedNames: string[] | undefined;

/** The names of the coins and of the bridge's tokens. */
function getKnownNames(): string[] {
  return (cachedNames ??= ['Zun', 'Algo', 'Algorand']
    .concat(
      TokenMappingService.getInstance()
        .getCachedMappings()
        .flatMap(({ name, tokens }) => [name, ...tokens.map(({ symbol }) => symbol)]),
    )
    .map(readLetters));
}

/** Before a known name this looks like a part of the amount: 5 "KZUN", "MZUN" or "OOOZUN" are no thousands of ZUN. */
const THOUSANDS = /^([kmb]|.*oo)/;

function looksLikeKnownName(word: string): boolean {
  if (!mayLookLatin(word)) return false;
  const letters = readLetters(word);
  const withoutAmount = letters.replace(THOUSANDS, '');
  const names = getKnownNames();
  return (
    canBeReadAs(letters, names) || (withoutAmount !== letters && canBeReadAs(withoutAmount, names))
  );
}

/** Whether the text, or a word of it, looks like the name of a coin or of a known token. */
const resemblesKnownName = (text?: string): boolean =>
  !!text && [...new Set([text, ...text.split(/\s+/)])].some(looksLikeKnownName);

const isBridged = (id: number, networkId?: string) =>
  networkId === 'zun-mainnet' && bridgedIds.has(id);

/** Whether the token is a coin or one of the bridge's. */
export const isKnownToken = (id: number, networkId: NetworkId): boolean =>
  id === 0 ||
  isBridged(id, networkId) ||
  TokenMappingService.getInstance().getMappingForToken(id, networkId) !== undefined;

/** Whether an unknown token imitates the name of a coin or of a known token. */
export function hasLookalikeName(asset: MultiNetworkAssetBalance): boolean {
  const { assetId, isMapped, name, symbol, unitName, primaryNetwork } = asset;
  if (isMapped || assetId === 0 || isBridged(assetId, primaryNetwork)) return false;
  return [name, symbol, unitName].some(resemblesKnownName);
}

/** The symbol for places that show nothing else of the token. An imitated symbol is followed by the token's id. */
export const disambiguateSymbol = (symbol: string, id: number, networkId: NetworkId): string =>
  resemblesKnownName(symbol) && !isKnownToken(id, networkId) ? `${symbol} #${id}` : symbol;
