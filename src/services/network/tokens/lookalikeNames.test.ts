/*
 * Checks which tokens are reported for imitating a known name. The known names come from the
 * built-in mappings, as no list is loaded here. The table covers foreign letters, digits,
 * decorations and amounts in front of a name, and then ordinary names in several scripts that must
 * pass.
 */
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { hasLookalikeName } from './lookalikeNames';

/**
 * By default an unknown token: not mapped, not the coin, and without a network.
 */
const token = (name: string, changes = {}) =>
  ({ assetId: 7, isMapped: false, name, ...changes }) as MultiNetworkAssetBalance;

// The text is tried as a whole and word by word, so "ZUN (official)" is caught by its first word.
// "KZUN" is caught because the K is also read as thousands and cut off.
test.each([
  ['USDC', true],
  ['usdc ', true],
  ['USD\u200bC', true],
  ['U.S.D.C', true],
  ['ＵＳＤＣ', true],
  ['USDС', true], // the last letter is Cyrillic
  ['ΖUN', true], // the first one is Greek
  ['ZUN (official)', true],
  ['2UN', true],
  ['A1GO', true],
  ['AIgo', true],
  ['ꓴSDC', true], // the first letter is Lisu
  ['ꓜꓴꓠ', true], // all are
  ['ᏃUN', true], // the first one is Cherokee
  ['Ƶun', true],
  ['∪SDC', true],
  ['U$DC', true],
  ['🅤SDC', true],
  ['ΛLGO', true],
  ['U\u0336S\u0336D\u0336C\u0336', true],
  ['K ZUN', true],
  ['KZUN', true],
  ['MZUN', true],
  ['k.ZUN', true],
  ['OOOZUN', true],
  ['l00ZUN', true],
  ['万ZUN', true],
  ['“000 ZUN”', true],
  ['ZUN™', true],
  ['aUSDC™', true],
  ['ZUNᵀᴹ', true],
  ['ZUNⓡ', true],
  ['ⓏⓊⓃ', true],
  ['🆉🆄🅽', true],
  ['🇿🇺🇳', true],
  ['Zuη', true], // the last letter is a small Greek Eta
  ['Zμn', true],
  ['ΑΣTH', true], // Alpha, Sigma
  ['A!GO', true],
  ['Aाgo', true],
  ['ZபN', true],
  ['ريال ZUN', true],
  ['Boat Club', false],
  ['Zunami', false],
  ['€', false],
  ['🐶🐶🐶', false],
  ['金币', false],
  ['ذهب', false],
  ['שקל', false],
  ['ريال سعودي', false],
  ['می\u200cخواهم', false],
  ['人民币 稳定币', false],
  ['佐々木 ﾋﾞｯﾄ', false],
  ['第4期土地 3', false],
  ['“ETH 2”', false],
  ['Lofty #4160', false],
  ['Рубль', false],
  ['Café Crème', false],
  ['Łódź', false],
  ['Mooncoin', false],
  ['Lofty #1234', false],
  ['Token (U)', false],
  ['', false],
])('an unknown token with the name "%s" has a lookalike name: %s', (name, expected) => {
  expect(hasLookalikeName(token(name))).toBe(expected);
  // "Thing" resembles nothing, so here the symbol alone decides.
  expect(hasLookalikeName(token('Thing', { symbol: name }))).toBe(expected);
});

test('the names of the coin and of known tokens are not lookalikes', () => {
  expect(hasLookalikeName(token('ZUN', { assetId: 0 }))).toBe(false);
  expect(hasLookalikeName(token('USDC', { isMapped: true }))).toBe(false);
  // This ARC-200 id belongs to the bridge on the Zun network only. The same number on Algorand is
  // an unknown token.
  const bridged = { assetId: 413153, primaryNetwork: 'zun-mainnet' };
  expect(hasLookalikeName(token('Aramid ALGO', bridged))).toBe(false);
  expect(hasLookalikeName(token('ALGO', { ...bridged, primaryNetwork: 'algorand-mainnet' }))).toBe(
    true,
  );
});
