import { NetworkService } from '@/services/network/NetworkService';
import { changeAccountState } from './accountState';
import { addressOf } from './walletState';
import type { AccountState, GetWallet, SetWallet } from './types';

interface NetworkRequest<Response> {
  fetch: (network: NetworkService, address: string) => Promise<Response>;
  onSuccess: (answer: Response, entry: AccountState) => Partial<AccountState>;
  onFailure: (error: unknown, entry: AccountState) => Partial<AccountState>;
}

/**
 * Sends a request about an account to the current network and updates the account's state. If another network is current
 * when the response arrives, the response and any failure are ignored.
 */
export function currentNetworkFetcher(set: SetWallet, get: GetWallet) {
  return async <Response>(
    accountId: string,
    { fetch, onSuccess, onFailure }: NetworkRequest<Response>,
  ): Promise<Response | undefined> => {
    const { networkId } = get();
    const isCurrent = () => get().networkId === networkId;
    try {
      const address = await addressOf(accountId, get);
      const response = await fetch(NetworkService.getInstance(networkId), address);
      if (!isCurrent()) return undefined;
      set(changeAccountState(accountId, (entry) => onSuccess(response, entry)));
      return response;
    } catch (error) {
      if (isCurrent()) set(changeAccountState(accountId, (entry) => onFailure(error, entry)));
      return undefined;
    }
  };
}
