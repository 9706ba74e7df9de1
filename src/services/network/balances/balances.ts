import { errorMessage } from '@/utils/errors/errorMessage';
import { nextTurn } from '@/utils/async/inTurns';
import { readAccount, type NodeAccount } from '@/services/network/node/accounts';
import { readAssetParameters } from '@/services/network/node/assetParameters';
import { describeAssets } from './assetRows';
import type { Connection } from '@/services/network/node/connection';
import { assertAddress, reporting } from '@/services/network/api/failures';
import type { LodanAccountAsset } from '@/services/network/api/lodanTypes';
import { NetworkId } from '@/services/network/networks';
import { AlgorandPriceService, ZunPriceService } from '@/services/network/api/prices';
import { rememberRekeyInfo } from '@/services/network/node/rekeyInfo';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { AccountBalance, BalanceGaps } from '@/services/network/types';

interface Prices {
  native: number;
  /** Algorand only: the Zun network's tokens have their prices from the indexing service. */
  assets?: ReadonlyMap<number, number>;
}

export function readAccountBalance(
  connection: Connection,
  address: string,
): Promise<AccountBalance> {
  return reporting('Failed to fetch account balance:', 'Failed to fetch balance', async () => {
    assertAddress(address);
    const gaps: BalanceGaps = {};
    const lodanAssets = getLodanAssets(connection, address, gaps); // never fails, so it can run ahead
    const account = await readAccount(connection, address).catch((error) => {
      throw new Error(`Failed to fetch account info: ${errorMessage(error)}`, { cause: error });
    });
    await nextTurn();
    const pricing = getPricingData(connection, account, gaps); // never fails either
    await nextTurn();
    const [parameters, lodanRows, prices, rekeyInfo] = await Promise.all([
      readAssetParameters(
        connection,
        account.holdings.map(({ assetId }) => assetId),
      ),
      lodanAssets,
      pricing,
      rememberRekeyInfo(connection, address, account.authAddress),
    ]);

    const { networkId } = connection;
    await nextTurn();
    const assets = describeAssets({
      holdings: account.holdings,
      parameters,
      lodanRows,
      prices: prices?.assets,
      knownDecimals: (assetId) => bridgedDecimals(assetId, networkId),
    });
    await nextTurn();
    return {
      address,
      amount: account.amount,
      minBalance: account.minBalance,
      assets,
      ...(prices && {
        [networkId === NetworkId.ZUN_MAINNET ? 'zunPrice' : 'algoPrice']: prices.native,
      }),
      rekeyInfo,
      ...gaps,
    };
  });
}

function bridgedDecimals(assetId: number, networkId: NetworkId): number | undefined {
  return TokenMappingService.getInstance()
    .getMappingForToken(assetId, networkId)
    ?.tokens.find((token) => token.assetId === assetId && token.networkId === networkId)?.decimals;
}

async function getLodanAssets(
  { lodan }: Connection,
  address: string,
  gaps: BalanceGaps,
): Promise<LodanAccountAsset[]> {
  try {
    return (await lodan?.getAllAccountAssets(address)) ?? [];
  } catch (error) {
    console.error('Failed to fetch Lodan assets:', error);
    gaps.lacksTokens = true;
    return [];
  }
}

async function getPricingData(
  { networkId, config }: Connection,
  { holdings }: NodeAccount,
  gaps: BalanceGaps,
): Promise<Prices | undefined> {
  if (!config.features.pricing) return undefined;
  const onFailure = () => void (gaps.lacksPrices = true);
  try {
    if (networkId === NetworkId.ZUN_MAINNET) {
      return { native: await ZunPriceService.getInstance().getZunPrice(onFailure) };
    }
    const ids = [0, ...holdings.map(({ assetId }) => assetId)];
    const assets = await AlgorandPriceService.getInstance().getAssetPrices(ids, onFailure);
    return { native: assets.get(0) ?? 0, assets };
  } catch (error) {
    console.error('Failed to fetch pricing data:', error);
    onFailure();
    return undefined;
  }
}
