import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { GetPartialBalance } from './balances';
import { combineBalances, type NetworkBalance } from './combineBalances';
import { fillGaps } from './fillGaps';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { AccountBalance, MultiNetworkBalance } from '@/services/network/types';

/**
 * Milliseconds until the first partial balance is reported. Each further delay is `DELAY_FACTOR` times as long. While
 * an earlier balance is on the screen the first delay is longer too, as updating thousands of rows takes time.
 */
const PARTIAL_BALANCE_DELAY = 1_500;
const DELAY_FACTOR = 4;

interface Listeners {
  /** Called for each network as soon as its balance is complete. */
  onNetworkBalance?: (balance: NetworkBalance) => void;
  /** Called with what is known so far, while services are slow. */
  onPartialBalance?: (balance: MultiNetworkBalance) => Promise<void>;
}

export class MultiNetworkBalanceService {
  /** A network that doesn't respond keeps its balance of `lastKnown`. Rejects when no network responds. */
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
    lastKnown?: MultiNetworkBalance,
    { onNetworkBalance, onPartialBalance }: Listeners = {},
  ): Promise<MultiNetworkBalance> {
    try {
      const mappings = await TokenMappingService.getInstance().getTokenMappings();
      const getLastKnown = (id: NetworkId) => lastKnown && extractNetworkBalance(id, lastKnown);
      const combine = async (fetched: readonly (NetworkBalance | undefined)[]) => {
        const balances = fetched
          .map((balance, index) => balance ?? getLastKnown(networks[index]!))
          .filter((balance) => balance !== undefined);
        const combined = await combineBalances(address, balances, mappings);
        await yieldToEventLoop(); // the caller will render it, which takes time too
        return { ...combined, sourceNetworks: networks.filter((_, index) => fetched[index]) };
      };

      const requests = networks.map((id) =>
        startFetching(address, id, getLastKnown, onNetworkBalance),
      );
      const allComplete = Promise.all(requests.map(({ complete }) => complete));
      let delay = lastKnown ? PARTIAL_BALANCE_DELAY * DELAY_FACTOR : PARTIAL_BALANCE_DELAY;
      for (; onPartialBalance; delay *= DELAY_FACTOR) {
        if (await withTimeLimit(allComplete, delay)) break;
        const partial = await Promise.all(requests.map(({ getPartial }) => getPartial()));
        if (partial.some(Boolean)) await onPartialBalance(await combine(partial));
      }
      const balances = await allComplete;
      if (!balances.some(Boolean)) throw new Error('Failed to fetch balances from any network');
      return await combine(balances);
    } catch (error) {
      console.error('[MultiNetworkBalanceService] Failed to get aggregated balance:', error);
      throw error;
    }
  }
}

/** `complete` never rejects: it resolves to undefined when the network doesn't respond. */
function startFetching(
  address: string,
  networkId: NetworkId,
  getLastKnown: (id: NetworkId) => NetworkBalance | undefined,
  onNetworkBalance?: Listeners['onNetworkBalance'],
) {
  let getPartial: GetPartialBalance | undefined;
  const fill = (balance: AccountBalance): NetworkBalance => {
    const hasGaps = balance.lacksTokens || balance.lacksPrices;
    const lastKnown = hasGaps ? getLastKnown(networkId) : undefined;
    return { networkId, balance: fillGaps(balance, lastKnown?.balance) };
  };
  const fetchBalance = async (): Promise<NetworkBalance | undefined> => {
    try {
      const balance = await NetworkService.getInstance(networkId).getAccountBalance(
        address,
        (partial) => (getPartial = partial),
      );
      const filled = fill(balance);
      onNetworkBalance?.(filled);
      return filled;
    } catch (error) {
      const failure = `[MultiNetworkBalanceService] Failed to fetch balance from ${networkId}:`;
      console.error(failure, error);
      return undefined;
    }
  };
  return {
    complete: fetchBalance(),
    getPartial: async () => getPartial && fill(await getPartial()),
  };
}

/** One network's part of a combined balance. */
export function extractNetworkBalance(
  networkId: NetworkId,
  { address, assets, perNetworkAmounts, perNetworkPrices, incompleteNetworks }: MultiNetworkBalance,
): NetworkBalance | undefined {
  const amount = perNetworkAmounts[networkId];
  if (amount === undefined) return undefined;
  const price = networkId === 'zun-mainnet' ? 'zunPrice' : 'algoPrice';
  const rows = assets
    .flatMap(({ sourceBalances }) => sourceBalances)
    .filter((source) => source.networkId === networkId)
    .map(({ balance }) => balance);
  return {
    networkId,
    balance: {
      address,
      amount,
      minBalance: rows.find(({ assetId }) => assetId === 0)?.minBalance ?? 0n,
      assets: rows.filter(({ assetId }) => assetId !== 0),
      [price]: perNetworkPrices[networkId],
      rekeyInfo: { isRekeyed: false },
      ...(incompleteNetworks?.includes(networkId) && { isIncomplete: true }),
    },
  };
}
