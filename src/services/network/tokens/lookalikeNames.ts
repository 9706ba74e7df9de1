import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { ZUN_ARC200_TOKEN_MAPPINGS } from './bridgeTables';
import { TokenMappingService } from './tokenMapping';

/** Letters and digits that look like others, most of them like one of the Latin alphabet. */
const LOOKALIKES: Record<string, string> = Object.fromEntries(
  [
    ['a', 'аαɑ4'],
    ['b', 'вβь8'],
    ['c', 'сϲ'],
    ['d', 'ԁđ'],
    ['e', 'еєε3'],
    ['g', 'ɡ6'],
    ['h', 'нηһ'],
    ['j', 'јϳ'],
    ['k', 'кκ'],
    ['l', 'iіιı1ł|ӏ'],
    ['m', 'мμ'],
    ['n', 'νпո'],
    ['o', 'оοσ0øօ'],
    ['p', 'рρ'],
    ['q', 'ԛ'],
    ['s', 'ѕ5'],
    ['t', 'тτ'],
    ['u', 'υսц'],
    ['w', 'ԝωш'],
    ['x', 'хχ'],
    ['y', 'уγү'],
    ['z', 'ζ2'],
  ].flatMap(([letter, others]) => [...others!].map((other) => [other, letter!])),
);

/** What people read, whatever it is written with: "Ｕ.S.D.С" is "usdc". */
const normalizeLookalikes = (text: string): string =>
  Array.from(
    text.normalize('NFKD').toLowerCase(),
    (sign) => LOOKALIKES[sign] ?? (/[a-z7-9]/.test(sign) ? sign : ''),
  ).join('');

/** The bridge's tokens on the Zun network, also those without a twin. */
const bridged = new Set(
  ZUN_ARC200_TOKEN_MAPPINGS.flatMap(({ assetId, arc200TokenId }) => [assetId, arc200TokenId]),
);

let known: Set<string> | undefined;

/** The names of the coins and of the tokens that the wallet knows on both networks. */
function knownNames(): Set<string> {
  return (known ??= new Set(
    ['Zun', 'Algo', 'Algorand']
      .concat(
        TokenMappingService.getInstance()
          .getCachedMappings()
          .flatMap(({ name, tokens }) => [name, ...tokens.map(({ symbol }) => symbol)]),
      )
      .map(normalizeLookalikes),
  ));
}

/** Whether it is called what the coin or a token that the wallet knows is called, in whatever letters. */
const resemblesKnownName = (text?: string): boolean =>
  !!text &&
  [text, ...text.split(/\s+/)].some((part) => knownNames().has(normalizeLookalikes(part)));

const isBridged = (id: number, networkId?: string) =>
  networkId === 'zun-mainnet' && bridged.has(id);

/** Whether a token bears the name of the coin or of a token that the wallet knows, and isn't it. */
export function hasLookalikeName(asset: MultiNetworkAssetBalance): boolean {
  const { assetId, isMapped, name, symbol, unitName, primaryNetwork } = asset;
  if (isMapped || assetId === 0 || isBridged(assetId, primaryNetwork)) return false;
  return [name, symbol, unitName].some(resemblesKnownName);
}

/** A symbol that stands alone, with the id of a token that it would let pass for another one. */
export function disambiguateSymbol(symbol: string, id: number, networkId: NetworkId): string {
  const isKnown =
    id === 0 ||
    isBridged(id, networkId) ||
    TokenMappingService.getInstance().getMappingForToken(id, networkId);
  return !isKnown && resemblesKnownName(symbol) ? `${symbol} #${id}` : symbol;
}
