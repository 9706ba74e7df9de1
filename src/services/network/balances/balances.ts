import { errorMessage } from '@/utils/errors/errorMessage';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { readAccount, type NodeAccount } from '@/services/network/node/accounts';
import {
  getCachedParameters,
  loadContractParameters,
  readAssetParameters,
} from '@/services/network/node/assetParameters';
import { buildAssetRows } from './assetRows';
import type { Connection } from '@/services/network/node/connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import type { LodanAccountAsset } from '@/services/network/api/lodanTypes';
import { NetworkId } from '@/services/network/networks';
import { AlgorandPriceService, ZunPriceService } from '@/services/network/api/prices';
import { rememberRekeyInfo } from '@/services/network/node/rekeyInfo';
import type { AccountBalance, AssetBalance } from '@/services/network/types';

interface Prices {
  native: number;
  /** Only on Algorand. On the Zun network the Lodan API returns the prices of the tokens. */
  assets?: ReadonlyMap<number, number>;
}

/** The result of a service that may fail without making the whole balance fail. */
interface ServiceResult<T> {
  value?: T;
  isComplete: boolean;
  /** The service has more rows than are read. */
  hasMore?: true;
}

/** Returns what is known so far, at any moment before all services have responded. */
export type GetPartialBalance = () => Promise<AccountBalance>;

/** Without the assets and prices: one small request, however many assets there are. */
export async function readCoinBalance(
  connection: Connection,
  address: string,
): Promise<AccountBalance> {
  assertAddress(address);
  const account = await readAccount(connection, address, { holdings: false });
  const { amount, minBalance } = account;
  const rekeyInfo = await rememberRekeyInfo(connection, address, account);
  return { address, amount, minBalance, assets: [], rekeyInfo };
}

/** `onPartial` is called as soon as the node has responded. */
export function readAccountBalance(
  connection: Connection,
  address: string,
  onPartial?: (getPartial: GetPartialBalance) => void,
): Promise<AccountBalance> {
  return logAndRethrow('Failed to fetch account balance:', 'Failed to fetch balance', async () => {
    assertAddress(address);
    const tokens = trackPromise(getLodanAssets(connection, address)); // never rejects, so it needn't be awaited yet
    const account = await readAccount(connection, address).catch((error) => {
      throw new Error(`Failed to fetch account info: ${errorMessage(error)}`, { cause: error });
    });
    await yieldToEventLoop();
    const pricing = trackPromise(getPricingData(connection, account)); // never rejects either
    await yieldToEventLoop();
    const getCurrent = () =>
      buildBalance(connection, account, address, tokens.current(), pricing.current());
    onPartial?.(getCurrent);
    await Promise.all([
      readAssetParameters(
        connection,
        account.holdings.map(({ assetId }) => assetId),
      ),
      tokens.promise.then((result) =>
        loadContractParameters(connection, contractsIn(result), address),
      ),
      pricing.promise,
      rememberRekeyInfo(connection, address, account),
    ]);
    await yieldToEventLoop();
    return getCurrent();
  });
}

/** Adds synchronous access to the promise's result, which is undefined until then. */
function trackPromise<T>(promise: Promise<T>) {
  let value: T | undefined;
  void promise.then((result) => (value = result));
  return { promise, current: () => value };
}

async function buildBalance(
  { networkId, rekeyInfo, config }: Connection,
  { holdings, amount, minBalance, authAddress }: NodeAccount,
  address: string,
  tokens: ServiceResult<LodanAccountAsset[]> | undefined,
  pricing: ServiceResult<Prices> | undefined,
): Promise<AccountBalance> {
  const prices = pricing?.value;
  const ids = holdings.map(({ assetId }) => assetId).concat(contractsIn(tokens));
  const assets = await buildAssetRows({
    networkId,
    holdings,
    parameters: getCachedParameters(networkId, ids),
    lodanRows: tokens?.value ?? [],
    prices: prices?.assets,
  });
  await yieldToEventLoop();
  const lacksDecimals = (row: AssetBalance) =>
    row.assetType === 'asa' && row.decimalsUnknown && row.amount > 0n;
  return {
    address,
    amount,
    minBalance,
    assets,
    ...(prices && {
      [networkId === NetworkId.ZUN_MAINNET ? 'zunPrice' : 'algoPrice']: prices.native,
    }),
    rekeyInfo: rekeyInfo.get(address)?.info ?? { isRekeyed: !!authAddress, authAddress },
    ...(!tokens?.isComplete && config.features.lodan && { lacksTokens: true }),
    ...(tokens?.hasMore && { hasMoreTokens: true }),
    ...(!pricing?.isComplete && config.features.pricing && { lacksPrices: true }),
    ...(assets.some(lacksDecimals) && { lacksDetails: true }),
  };
}

const contractsIn = (tokens?: ServiceResult<LodanAccountAsset[]>): number[] =>
  (tokens?.value ?? [])
    .filter(({ assetType }) => assetType === 'arc200')
    .map(({ contractId }) => contractId);

async function getLodanAssets(
  { lodan }: Connection,
  address: string,
): Promise<ServiceResult<LodanAccountAsset[]>> {
  let hasMore: true | undefined;
  try {
    const value = await lodan?.getAllAccountAssets(address, () => (hasMore = true));
    return { value, isComplete: !hasMore, hasMore };
  } catch (error) {
    console.error('Failed to fetch Lodan assets:', error);
    return { isComplete: false };
  }
}

async function getPricingData(
  { networkId, config }: Connection,
  { holdings }: NodeAccount,
): Promise<ServiceResult<Prices>> {
  if (!config.features.pricing) return { isComplete: true };
  let isComplete = true;
  const onFailure = () => void (isComplete = false);
  try {
    if (networkId === NetworkId.ZUN_MAINNET) {
      const native = await ZunPriceService.getInstance().getZunPrice(onFailure);
      return { value: { native }, isComplete };
    }
    const ids = [0, ...holdings.map(({ assetId }) => assetId)];
    const assets = await AlgorandPriceService.getInstance().getAssetPrices(ids, onFailure);
    const native = assets.get(0) ?? 0;
    return { value: { native, assets }, isComplete: isComplete && native > 0 };
  } catch (error) {
    console.error('Failed to fetch pricing data:', error);
    return { isComplete: false };
  }
}
