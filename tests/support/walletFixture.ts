import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';
import { useNetworkStore } from '@/stores/networkStore';
import {
  multiNetworkBalances,
  singleNetworkBalances,
} from '@/stores/wallet/balances/balanceCaches';
import { useWalletStore } from '@/stores/walletStore';
import { crashingStores } from './crashingStores';

/** Resets the stores in memory, like a restart of the app. Stored data remains, and what was to be written later is lost. */
export function restartStores(): void {
  useWalletStore.setState(useWalletStore.getInitialState(), true);
  useNetworkStore.setState(useNetworkStore.getInitialState(), true);
  for (const balances of [singleNetworkBalances, multiNetworkBalances]) {
    clearTimeout(balances['timer']);
    const stored = { text: null, entries: new Map() };
    Object.assign(balances, { stored, pending: new Map(), timer: undefined, lastWrite: -Infinity });
  }
}

/** Creates a wallet with watch accounts and loads it into the wallet store. */
export async function createWatchWallet(accountCount: number) {
  const stores = crashingStores();
  restartStores();
  const accounts = [];
  for (let i = 1; i <= accountCount; i += 1) {
    const { address } = MultiAccountWalletService.generateWallet().account;
    accounts.push(
      await MultiAccountWalletService.addWatchAccount({ address, label: `Account ${i}` }),
    );
  }
  await useWalletStore.getState().initialize();
  return { accounts, stores };
}

export function balanceOf(
  address: string,
  amount: bigint,
  assets: AssetBalance[] = [],
): AccountBalance {
  return { address, amount, minBalance: 100_000n, assets, rekeyInfo: { isRekeyed: false } };
}

/** Mocks the balances that the networks return. */
export function mockBalances(
  answer: (address: string, networkId: NetworkId) => AccountBalance | Promise<AccountBalance>,
) {
  jest.spyOn(NetworkService.prototype, 'getNodeAccount').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    const { amount, minBalance, rekeyInfo, assets } = await answer(
      address,
      this.getCurrentNetworkId(),
    );
    const { authAddress } = rekeyInfo;
    return { amount, minBalance, authAddress, holdings: assets, round: 1 };
  });
  jest.spyOn(NetworkService.prototype, 'getAccountRekeyInfo').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    return (await answer(address, this.getCurrentNetworkId())).rekeyInfo;
  });
  jest.spyOn(NetworkService.prototype, 'getCoinBalance').mockImplementation(async function (
    this: NetworkService,
    address,
  ) {
    return { ...(await this.getAccountBalance(address)), assets: [] };
  });
  return jest
    .spyOn(NetworkService.prototype, 'getAccountBalance')
    .mockImplementation(async function (this: NetworkService, address) {
      return answer(address, this.getCurrentNetworkId());
    });
}

/** A promise that the test resolves or rejects. */
export function deferred<T>() {
  let resolve!: (value: T) => void;
  let reject!: (error: Error) => void;
  const promise = new Promise<T>((onResolve, onReject) => {
    resolve = onResolve;
    reject = onReject;
  });
  return { promise, resolve, reject };
}
