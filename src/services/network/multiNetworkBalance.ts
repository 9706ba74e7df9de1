import { AVAILABLE_NETWORKS, type NetworkId } from './networks';
import type { MultiNetworkBalance } from './types';

export class MultiNetworkBalanceService {
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
  ): Promise<MultiNetworkBalance> {
    throw new Error('Not built yet');
  }
}
