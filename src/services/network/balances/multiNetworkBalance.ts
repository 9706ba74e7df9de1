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
 * What has answered by then is shown without the rest, and again after so many times as long. To describe and draw
 * thousands of assets is work: who sees an earlier balance has that patience from the start.
 */
const PARTIAL_BALANCE_DELAY = 1_500;
const DELAY_FACTOR = 4;

interface Listeners {
  /** Gets what each network answered, as it comes. */
  onNetworkBalance?: (answer: NetworkBalance) => void;
  /** Gets what is known so far while services are slow. */
  onPartialBalance?: (balance: MultiNetworkBalance) => Promise<void>;
}

export class MultiNetworkBalanceService {
  /**
   * What the address holds on the networks that answer; fails when none does. Of one that doesn't, what is
   * last known of it stays: money must not seem to be gone because a server is.
   */
  static async getAggregatedBalance(
    address: string,
    networks: readonly NetworkId[] = AVAILABLE_NETWORKS,
    lastKnown?: MultiNetworkBalance,
    { onNetworkBalance, onPartialBalance }: Listeners = {},
  ): Promise<MultiNetworkBalance> {
    try {
      const mappings = await TokenMappingService.getInstance().getTokenMappings();
      const knownOn = (id: NetworkId) => lastKnown && extractNetworkBalance(id, lastKnown);
      const combine = async (answers: readonly (NetworkBalance | undefined)[]) => {
        const balances = answers
          .map((answer, place) => answer ?? knownOn(networks[place]!))
          .filter((balance) => balance !== undefined);
        const combined = await combineBalances(address, balances, mappings);
        await yieldToEventLoop(); // to draw it is work enough for a turn of its own
        return { ...combined, sourceNetworks: networks.filter((_, place) => answers[place]) };
      };

      const readings = networks.map((id) => startReading(address, id, knownOn, onNetworkBalance));
      const answering = Promise.all(readings.map(({ answer }) => answer));
      let patience = lastKnown ? PARTIAL_BALANCE_DELAY * DELAY_FACTOR : PARTIAL_BALANCE_DELAY;
      for (; onPartialBalance; patience *= DELAY_FACTOR) {
        if (await withTimeLimit(answering, patience)) break;
        const parts = await Promise.all(readings.map(({ soFar }) => soFar()));
        if (parts.some(Boolean)) await onPartialBalance(await combine(parts));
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

function startReading(
  address: string,
  networkId: NetworkId,
  knownOn: (id: NetworkId) => NetworkBalance | undefined,
  onAnswer?: Listeners['onNetworkBalance'],
) {
  let look: GetPartialBalance | undefined;
  const fill = (balance: AccountBalance): NetworkBalance => {
    const known = balance.lacksTokens || balance.lacksPrices ? knownOn(networkId) : undefined;
    return { networkId, balance: fillGaps(balance, known?.balance) };
  };
  const read = async (): Promise<NetworkBalance | undefined> => {
    try {
      const network = NetworkService.getInstance(networkId);
      const answer = fill(await network.getAccountBalance(address, (soFar) => (look = soFar)));
      onAnswer?.(answer);
      return answer;
    } catch (error) {
      const failure = `[MultiNetworkBalanceService] Failed to fetch balance from ${networkId}:`;
      console.error(failure, error);
      return undefined;
    }
  };
  return {
    answer: read(),
    soFar: async () => look && fill(await look()),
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
