import { nextTurn } from '@/utils/async/inTurns';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { BalanceSoFar } from './balances';
import { combineBalances, type NetworkBalance } from './combineBalances';
import { fillGaps } from './fillGaps';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { MultiNetworkBalance } from '@/services/network/types';

/** What has answered by then is shown without the rest, and again after twice as long. */
const PATIENCE = 1_500;

type Part = (balance: MultiNetworkBalance) => Promise<void>;

export class MultiNetworkBalanceService {
  /**
   * What the address holds on the networks that answer; fails when none does. Of one that doesn't, what is
   * last known of it stays: money must not seem to be gone because a server is. While services are slow,
   * `onPart` gets what is known so far.
   */
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
    lastKnown?: MultiNetworkBalance,
    onPart?: Part,
  ): Promise<MultiNetworkBalance> {
    try {
      const mappings = await TokenMappingService.getInstance().getTokenMappings();
      const combine = async (answers: readonly (NetworkBalance | undefined)[]) => {
        const balances = networks
          .map((id, place) => withLastKnown(id, answers[place], lastKnown))
          .filter((balance) => balance !== undefined);
        const combined = await combineBalances(address, balances, mappings);
        await nextTurn(); // to draw it is work enough for a turn of its own
        return { ...combined, sourceNetworks: networks.filter((_, place) => answers[place]) };
      };

      const readings = networks.map((id) => startReading(address, id));
      const answering = Promise.all(readings.map(({ answer }) => answer));
      for (let patience = PATIENCE; onPart; patience *= 2) {
        if (await withTimeLimit(answering, patience)) break;
        const parts = await Promise.all(readings.map(({ soFar }) => soFar()));
        if (parts.some(Boolean)) await onPart(await combine(parts));
      }
      const answers = await answering;
      if (!answers.some(Boolean)) throw new Error('Failed to fetch balances from any network');
      return await combine(answers);
    } catch (error) {
      console.error('[MultiNetworkBalanceService] Failed to get aggregated balance:', error);
      throw error;
    }
  }
}

function withLastKnown(
  networkId: NetworkId,
  answer: NetworkBalance | undefined,
  lastKnown: MultiNetworkBalance | undefined,
): NetworkBalance | undefined {
  const known = lastKnown && balanceOn(networkId, lastKnown);
  return answer ? { ...answer, balance: fillGaps(answer.balance, known?.balance) } : known;
}

function startReading(address: string, networkId: NetworkId) {
  let look: BalanceSoFar | undefined;
  const read = async (): Promise<NetworkBalance | undefined> => {
    try {
      const network = NetworkService.getInstance(networkId);
      const balance = await network.getAccountBalance(address, (soFar) => (look = soFar));
      return { networkId, balance };
    } catch (error) {
      const failure = `[MultiNetworkBalanceService] Failed to fetch balance from ${networkId}:`;
      console.error(failure, error);
      return undefined;
    }
  };
  return {
    answer: read(),
    soFar: async () => look && { networkId, balance: await look() },
  };
}

/** One network's part of a combined balance. */
export function balanceOn(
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
