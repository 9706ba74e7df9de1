import { nextTurn } from '@/utils/async/inTurns';
import { combineBalances, type NetworkBalance } from './combineBalances';
import { fillGaps } from './fillGaps';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { MultiNetworkBalance } from '@/services/network/types';

export class MultiNetworkBalanceService {
  /**
   * What the address holds on the networks that answer; fails when none does. Of one that doesn't, what is
   * last known of it stays: money must not seem to be gone because a server is.
   */
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
    lastKnown?: MultiNetworkBalance,
  ): Promise<MultiNetworkBalance> {
    try {
      const mappings = await TokenMappingService.getInstance().getTokenMappings();
      const answered = await Promise.all(networks.map((id) => readBalance(address, id)));
      const sourceNetworks = networks.filter((_, place) => answered[place]);
      if (sourceNetworks.length === 0) throw new Error('Failed to fetch balances from any network');
      const balances = networks
        .map((id, place) => {
          const answer = answered[place];
          const known = lastKnown && balanceOn(id, lastKnown);
          return answer ? { ...answer, balance: fillGaps(answer.balance, known?.balance) } : known;
        })
        .filter((balance) => balance !== undefined);
      const combined = await combineBalances(address, balances, mappings);
      await nextTurn(); // to draw it is work enough for a turn of its own
      return { ...combined, sourceNetworks };
    } catch (error) {
      console.error('[MultiNetworkBalanceService] Failed to get aggregated balance:', error);
      throw error;
    }
  }
}

async function readBalance(
  address: string,
  networkId: NetworkId,
): Promise<NetworkBalance | undefined> {
  try {
    const balance = await NetworkService.getInstance(networkId).getAccountBalance(address);
    return { networkId, balance };
  } catch (error) {
    const failure = `[MultiNetworkBalanceService] Failed to fetch balance from ${networkId}:`;
    console.error(failure, error);
    return undefined;
  }
}

/** One network's part of a combined balance. */
export function balanceOn(
  networkId: NetworkId,
  { address, assets, perNetworkAmounts, perNetworkPrices }: MultiNetworkBalance,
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
    },
  };
}
