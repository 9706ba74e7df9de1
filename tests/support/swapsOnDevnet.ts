import { base64ToBytes, decodeUnsignedTransaction } from 'algosdk';

import type { NetworkKey } from '../../devnet/networks';
import type { Person } from '../../devnet/people';
import { connect } from '../../devnet/testClient';
import { tokenBalance } from '../../devnet/tokens';
import type { PreparedSwap } from '@/services/swap/preparedSwap';
import type { SwapQuote } from '@/services/swap/types';
import { networkOnDevnet } from './networkOnDevnet';

export const networkIds = { zun: 'zun-mainnet', algorand: 'algorand-mainnet' } as const;

/** Swaps with the app's own code and the devnet's providers. */
export function swapsOnDevnet() {
  const { running, ...faults } = networkOnDevnet();
  let swaps = 0; // makes each swap a separate request

  /** Returns the quote and the transactions to sign. `lies` replaces the tokens' decimals. */
  async function quote(
    network: NetworkKey,
    who: Person,
    from: number,
    to: number,
    amount: bigint,
    falseDecimals: Partial<Record<'input' | 'output', number>> = {},
    content = `swap ${++swaps}`,
  ): Promise<SwapQuote & PreparedSwap> {
    const { getCheckedQuote } = await import('@/services/swap/checkedQuote');
    const { prepareSwap } = await import('@/services/swap/preparedSwap');
    const { SwapService } = await import('@/services/swap/SwapService');
    const networkId = networkIds[network];
    const request = {
      inputTokenId: from,
      outputTokenId: to,
      amount: String(amount),
      userAddress: who.address,
      slippageTolerance: 0.5,
    };
    const offer = await getCheckedQuote(networkId, request);
    const getToken = async (id: number, decimals?: number) => {
      const token = (await SwapService.getProvider(networkId).getTokenById(id))!;
      return { ...token, decimals: decimals ?? token.decimals };
    };
    const [input, output] = [
      await getToken(from, falseDecimals.input),
      await getToken(to, falseDecimals.output),
    ];
    return {
      ...offer,
      ...(await prepareSwap(networkId, request, offer, { input, output }, { content })),
    };
  }

  function execute(network: NetworkKey, who: Person, { transactions }: PreparedSwap) {
    const signed = transactions.map(base64ToBytes).map((bytes) => {
      try {
        return decodeUnsignedTransaction(bytes).signTxn(who.secretKey);
      } catch {
        return bytes;
      }
    });
    return connect(running.devnet.url, network).algod.sendRawTransaction(signed).do();
  }

  function getBalance(network: NetworkKey, { address }: Person, id: number): bigint {
    const chain = running.devnet.world.chains[network];
    if (id === 0) return chain.ledger.balance(address);
    return (
      chain.ledger.holdings.of(address).get(id)?.amount ?? tokenBalance(chain, id, address) ?? 0n
    );
  }

  const control = (name: string, body: object) =>
    fetch(`${running.devnet.url}/control/${name}`, { method: 'POST', body: JSON.stringify(body) });

  return { running, ...faults, quote, execute, getBalance, control };
}
