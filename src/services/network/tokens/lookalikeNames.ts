import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { ZUN_ARC200_TOKEN_MAPPINGS } from './bridgeTables';
import { TokenMappingService } from './tokenMapping';

/** Characters that look like another one, by the character that replaces them in comparisons. */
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

/**
 * Gives texts that look the same the same result: "Ｕ.S.D.С" becomes "usdc". Any other letter or sign becomes a "?", as
 * nobody knows what it looks like.
 */
export const normalizeLookalikes = (text: string): string =>
  Array.from(
    text
      .normalize('NFKD')
      .replace(/[\p{M}\p{P}\s]/gu, '')
      .toLowerCase(),
    (char) => LOOKALIKES[char] ?? (/[a-z7-9]/.test(char) ? char : '?'),
  ).join('');

/** The bridge's tokens on the Zun network, including those without a twin on Algorand. */
const bridgedIds = new Set(
  ZUN_ARC200_TOKEN_MAPPINGS.flatMap(({ assetId, arc200TokenId }) => [assetId, arc200TokenId]),
);

let cachedNames: string[] | undefined;

/** The normalized names of the coins and of the bridge's tokens. */
function getKnownNames(): string[] {
  return (cachedNames ??= ['Zun', 'Algo', 'Algorand']
    .concat(
      TokenMappingService.getInstance()
        .getCachedMappings()
        .flatMap(({ name, tokens }) => [name, ...tokens.map(({ symbol }) => symbol)]),
    )
    .map(normalizeLookalikes));
}

/** Whole words in these scripts (from Hebrew to Burmese, and those of East Asia) don't look like Latin ones. */
const UNLIKE_LATIN = /^[\u0590-\u109F\u3040-\u9FFF\uAC00-\uD7AF]+$/;
/** Before a known name this looks like a part of the amount: 5 "KZUN" or "OOOZUN" are no 5000 ZUN. */
const THOUSANDS = /^(k|.*oo)/;

function looksLikeKnownName(word: string): boolean {
  if (!/\p{L}/u.test(word) || UNLIKE_LATIN.test(word)) return false;
  const letters = normalizeLookalikes(word);
  const parts = [letters, letters.replace(THOUSANDS, '')];
  const names = getKnownNames();
  if (!letters.includes('?')) return parts.some((part) => names.includes(part));
  const patterns = parts.map((part) => part.replace(/\?+/g, ({ length }) => `.{0,${length}}`));
  const lookalike = new RegExp(`^(${patterns.join('|')})$`);
  return names.some((name) => lookalike.test(name));
}

/** Whether the text, or a word of it, looks like the name of a coin or of a known token. */
const resemblesKnownName = (text?: string): boolean =>
  !!text && [text, ...text.split(/\s+/)].some(looksLikeKnownName);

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
