/*
 * Holds the bridge's fixed tables and the two small builders that fill them. The first table pairs
 * assets across the networks, the second lists the assets on the Zun network with their ARC-200
 * ids. Mappings, built-in decimals and the check for imitated names are derived from them, so a
 * changed row affects all three. The order of the routes matters too: a lookup takes the first
 * mapping that contains a token, and 302189 is the destination of both ALGO and Aramid ALGO.
 */
import { bridge } from '@/platform/environment';

/**
 * Asset ids are unique within one network only. Id 0 is the network's own coin: ALGO on one side,
 * ZUN on the other.
 */
interface BridgedAsset {
  assetId: number;
  symbol: string;
  decimals: number;
}

/** The bridge exchanges the source asset on Algorand for the destination asset on the Zun network, and back. */
export interface BridgeRoute {
  /**
   * Only the source has a name, as routes are grouped by the name and symbol of their source.
   */
  source: BridgedAsset & { name: string };
  destination: BridgedAsset;
}

/** One of the bridge's assets on the Zun network. Some also exist there as an ARC-200 token. */
export interface BridgeChainToken extends BridgedAsset {
  /**
   * Has to equal the name of a route's source, as the symbol has to equal its symbol, for the
   * ARC-200 token to join that route's mapping. Upper and lower case count.
   */
  name: string;
  /**
   * An id of its own, different from assetId. The decimals apply to both.
   */
  arc200TokenId?: number;
}

/**
 * The destination takes over the source's symbol and decimals unless they are given. To change
 * only the decimals, the symbol must be repeated: Blapu has 0 decimals on Algorand and 6 on the
 * Zun network, so one whole token is 1 unit there and 1,000,000 here.
 */
const route = (
  sourceId: number,
  name: string,
  sourceSymbol: string,
  sourceDecimals: number,
  destinationId: number,
  destinationSymbol = sourceSymbol,
  destinationDecimals = sourceDecimals,
): BridgeRoute => ({
  source: { assetId: sourceId, name, symbol: sourceSymbol, decimals: sourceDecimals },
  destination: {
    assetId: destinationId,
    symbol: destinationSymbol,
    decimals: destinationDecimals,
  },
});

/**
 * Without the last argument the token has no ARC-200 twin, and the field is undefined.
 */
const token = (
  assetId: number,
  name: string,
  symbol: string,
  decimals: number,
  arc200TokenId?: number,
): BridgeChainToken => ({ assetId, name, symbol, decimals, arc200TokenId });

/** Ordered by the source's asset id. */
export const ARAMID_TOKEN_MAPPINGS: readonly BridgeRoute[] = [
  route(0, 'ALGO', 'ALGO', 6, 302189, 'aALGO'),
  route(31566704, 'USDC', 'USDC', 6, 302190, 'aUSDC'),
  route(230946361, 'Gems', 'GEMS', 6, 40266638),
  route(400593267, 'DeFi-nite', 'Finite', 8, 797369),
  route(401752010, 'Blapu', 'BLAPU', 0, 40266627, 'BLAPU', 6),
  route(452399768, 'Vote Coin', 'Vote', 6, 797372),
  route(511028589, 'Jim Coin', 'Jimmy', 4, 40266651),
  route(770071959, 'Aramid ETH', 'aETH', 6, 302193),
  route(796425061, 'Coop Coin', 'COOP', 6, 40266636),
  route(1098616344, 'Glizzy PEPE', 'GPEPE', 6, 40266643),
  route(1241944285, 'ASA.GOLD', 'aGold', 6, 302228),
  route(bridge.zunOnAlgorand, 'ZUN', 'ZUN', 6, 0),
  route(2320804780, 'Aramid ALGO', 'ALGO', 6, 302189, 'aAlgo'),
  route(2322935905, 'Aramid USDC', 'aUSDC', 6, 302190),
  route(2591862562, 'UNIT', 'UNIT', 8, 40266690),
  route(2636001002, 'Turtle Bucks', 'TURTLE', 6, 40266665),
  route(2656692124, 'Ball Sack', 'BALLSACK', 6, 40266605),
  route(2664384148, 'PANDA Chain', 'PANDA', 6, 40266654),
  route(2994233666, 'Power', 'POW', 6, 40152679),
  route(3081228451, 'Aramid WBTC', 'aWBTC', 8, 40152643),
  route(3081230356, 'Aramid cbBTC', 'acbBTC', 8, 40152648),
  route(3121954282, 'UNIT', 'UNIT', 8, 40266690),
  route(3121959207, 'Ammo', 'AMMO', 6, 40266675),
  route(3121962516, 'Corn Coin', 'CORN', 6, 40266686),
];

/** Ordered by asset id. */
export const ZUN_ARC200_TOKEN_MAPPINGS: readonly BridgeChainToken[] = [
  token(0, 'Zun', 'aZun', 6),
  token(302189, 'Aramid ALGO', 'aAlgo', 6, 413153),
  token(302190, 'Aramid USDC', 'aUSDC', 6, 395614),
  token(302193, 'Aramid ETH', 'aETH', 6, 40153308),
  token(302228, 'Aramid GOLD', 'aGold', 6),
  token(747374, 'UNIT Classic', 'UNIT', 8),
  token(797369, 'DeFi-nite', 'Finite', 8, 859317),
  token(797372, 'Vote Coin', 'Vote', 6, 859312),
  token(40152643, 'Aramid WBTC', 'aWBTC', 8, 40153368),
  token(40152648, 'Aramid cbBTC', 'acbBTC', 8, 40153415),
  token(40152679, 'Power', 'POW', 6, 40153155),
  token(40266605, 'Ball Sack', 'BALLSACK', 6),
  token(40266627, 'Blapu', 'BLAPU', 6),
  token(40266636, 'Coop Coin', 'COOP', 6),
  token(40266638, 'Gems', 'GEMS', 6),
  token(40266643, 'Glizzy PEPE', 'GPEPE', 6),
  token(40266651, 'Jim Coin', 'Jimmy', 4),
  token(40266653, 'mfercoin', 'MFER', 6),
  token(40266654, 'PANDA Chain', 'PANDA', 6),
  token(40266665, 'Turtle Bucks', 'TURTLE', 6),
  token(40266675, 'Ammo', 'AMMO', 6, 798968),
  token(40266686, 'Corn Coin', 'CORN', 6, 412682),
  token(40266690, 'UNIT', 'UNIT', 8, 420069),
];
