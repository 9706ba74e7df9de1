import { errorMessage } from '@/utils/errors/errorMessage';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { readAccount, type NodeAccount } from '@/services/network/node/accounts';
import {
  knownAssetParameters,
  learnContracts,
  readAssetParameters,
} from '@/services/network/node/assetParameters';
import { describeAssets } from './assetRows';
import type { Connection } from '@/services/network/node/connection';
import { assertAddress, reporting } from '@/services/network/api/failures';
import type { LodanAccountAsset } from '@/services/network/api/lodanTypes';
import { NetworkId } from '@/services/network/networks';
import { AlgorandPriceService, ZunPriceService } from '@/services/network/api/prices';
import { rememberRekeyInfo } from '@/services/network/node/rekeyInfo';
import type { AccountBalance, AssetBalance } from '@/services/network/types';

interface Prices {
  native: number;
  /** Algorand only: the Zun network's tokens have their prices from the indexing service. */
  assets?: ReadonlyMap<number, number>;
}

/** What a service that may be silent told. */
interface Told<T> {
  value?: T;
  isWhole: boolean;
}

/** What is known before all services have answered. */
export type BalanceSoFar = () => Promise<AccountBalance>;

/** `onNode` gets, as soon as the node has answered, the way to look at what is there by then. */
export function readAccountBalance(
  connection: Connection,
  address: string,
  onNode?: (soFar: BalanceSoFar) => void,
): Promise<AccountBalance> {
  return reporting('Failed to fetch account balance:', 'Failed to fetch balance', async () => {
    assertAddress(address);
    const tokens = watched(getLodanAssets(connection, address)); // never fails, so it can run ahead
    const account = await readAccount(connection, address).catch((error) => {
      throw new Error(`Failed to fetch account info: ${errorMessage(error)}`, { cause: error });
    });
    await yieldToEventLoop();
    const pricing = watched(getPricingData(connection, account)); // never fails either
    await yieldToEventLoop();
    const soFar = () => describeBalance(connection, account, address, tokens.now(), pricing.now());
    onNode?.(soFar);
    await Promise.all([
      readAssetParameters(
        connection,
        account.holdings.map(({ assetId }) => assetId),
      ),
      tokens.answer.then((told) => learnContracts(connection, contractsIn(told), address)),
      pricing.answer,
      rememberRekeyInfo(connection, address, account.authAddress),
    ]);
    await yieldToEventLoop();
    return soFar();
  });
}

/** An answer that can be looked at before it is there. */
function watched<T>(answer: Promise<T>) {
  let value: T | undefined;
  void answer.then((told) => (value = told));
  return { answer, now: () => value };
}

async function describeBalance(
  { networkId, rekeyInfo, config }: Connection,
  { holdings, amount, minBalance }: NodeAccount,
  address: string,
  tokens: Told<LodanAccountAsset[]> | undefined,
  pricing: Told<Prices> | undefined,
): Promise<AccountBalance> {
  const prices = pricing?.value;
  const ids = holdings.map(({ assetId }) => assetId).concat(contractsIn(tokens));
  const assets = await describeAssets({
    networkId,
    holdings,
    parameters: knownAssetParameters(networkId, ids),
    lodanRows: tokens?.value ?? [],
    prices: prices?.assets,
  });
  await yieldToEventLoop();
  const isUndivided = (row: AssetBalance) =>
    row.assetType === 'asa' && row.decimalsUnknown && row.amount > 0n;
  return {
    address,
    amount,
    minBalance,
    assets,
    ...(prices && {
      [networkId === NetworkId.ZUN_MAINNET ? 'zunPrice' : 'algoPrice']: prices.native,
    }),
    rekeyInfo: rekeyInfo.get(address)?.info ?? { isRekeyed: false },
    ...(!tokens?.isWhole && config.features.lodan && { lacksTokens: true }),
    ...(!pricing?.isWhole && config.features.pricing && { lacksPrices: true }),
    ...(assets.some(isUndivided) && { lacksDetails: true }),
  };
}

const contractsIn = (tokens?: Told<LodanAccountAsset[]>): number[] =>
  (tokens?.value ?? [])
    .filter(({ assetType }) => assetType === 'arc200')
    .map(({ contractId }) => contractId);

async function getLodanAssets(
  { lodan }: Connection,
  address: string,
): Promise<Told<LodanAccountAsset[]>> {
  try {
    return { value: await lodan?.getAllAccountAssets(address), isWhole: true };
  } catch (error) {
    console.error('Failed to fetch Lodan assets:', error);
    return { isWhole: false };
  }
}

async function getPricingData(
  { networkId, config }: Connection,
  { holdings }: NodeAccount,
): Promise<Told<Prices>> {
  if (!config.features.pricing) return { isWhole: true };
  let isWhole = true;
  const onFailure = () => void (isWhole = false);
  try {
    if (networkId === NetworkId.ZUN_MAINNET) {
      const native = await ZunPriceService.getInstance().getZunPrice(onFailure);
      return { value: { native }, isWhole };
    }
    const ids = [0, ...holdings.map(({ assetId }) => assetId)];
    const assets = await AlgorandPriceService.getInstance().getAssetPrices(ids, onFailure);
    return { value: { native: assets.get(0) ?? 0, assets }, isWhole };
  } catch (error) {
    console.error('Failed to fetch pricing data:', error);
    return { isWhole: false };
  }
}
