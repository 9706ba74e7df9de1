import { NetworkService } from '@/services/network/NetworkService';
import { changeAccountState } from './accountState';
import { addressOf } from './walletState';
import type { AccountState, GetWallet, SetWallet } from './types';

interface Question<Answer> {
  ask: (network: NetworkService, address: string) => Promise<Answer>;
  show: (answer: Answer, entry: AccountState) => Partial<AccountState>;
  fail: (error: unknown, entry: AccountState) => Partial<AccountState>;
}

/**
 * Asks the current network about an account. Another one can be current before the answer comes:
 * then neither the answer nor a failure is shown, for they would pass as the other network's.
 */
export function currentNetworkReader(set: SetWallet, get: GetWallet) {
  return async <Answer>(
    accountId: string,
    { ask, show, fail }: Question<Answer>,
  ): Promise<Answer | undefined> => {
    const { networkId } = get();
    const isCurrent = () => get().networkId === networkId;
    try {
      const address = await addressOf(accountId, get);
      const answer = await ask(NetworkService.getInstance(networkId), address);
      if (!isCurrent()) return undefined;
      set(changeAccountState(accountId, (entry) => show(answer, entry)));
      return answer;
    } catch (error) {
      if (isCurrent()) set(changeAccountState(accountId, (entry) => fail(error, entry)));
      return undefined;
    }
  };
}
