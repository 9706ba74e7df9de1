import { prepareFormatting } from '../../utils/formatting';
import { nextTurn } from '../../utils/inTurns';
import { combineBalances, type NetworkBalance } from './combineBalances';
import { AVAILABLE_NETWORKS, type NetworkId } from './networks';
import { NetworkService } from './NetworkService';
import { TokenMappingService } from './tokenMapping';
import type { MultiNetworkBalance } from './types';

export class MultiNetworkBalanceService {
  /** What the address holds on the networks that answer; fails when none does. */
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
  ): Promise<MultiNetworkBalance> {
    try {
      const mappings = await TokenMappingService.getInstance().getTokenMappings();
      const answers = networks.map((id) => readBalance(address, id));
      await nextTurn();
      prepareFormatting();
      const balances = (await Promise.all(answers)).filter((answer) => answer !== undefined);
      if (balances.length === 0) throw new Error('Failed to fetch balances from any network');
      const combined = await combineBalances(address, balances, mappings);
      await nextTurn(); // to draw it is work enough for a turn of its own
      return combined;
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
