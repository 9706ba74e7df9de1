import { act, render } from '@testing-library/react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { LodanApiService } from '@/services/network/api/lodan';
import { AVAILABLE_NETWORKS, NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { newAccountState } from '@/stores/wallet/accountState';
import { authStore } from '@/stores/auth/lockState';
import { useWalletStore } from '@/stores/walletStore';
import { NewTransactions } from './NewTransactions';

const later = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

beforeEach(() => {
  jest.useFakeTimers();
  authStore.setState({ isLocked: false });
});
afterEach(() => jest.useRealTimers());

/** An account whose balance is complete, with servers that can be switched off. */
async function watch() {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  const chain = { newest: 'first', newestToken: 'first', coins: 5n };
  const isUp = { indexer: true, node: true, tokens: true };
  const answer = async <T,>(server: keyof typeof isUp, response: T) => {
    if (!isUp[server]) throw new Error('No connection');
    return response as never;
  };
  const ask = jest
    .spyOn(NetworkService.prototype, 'getTransactionHistory')
    .mockImplementation(async function (this: NetworkService) {
      const isAlgorand = this.getCurrentNetworkId() === NetworkId.ALGORAND_MAINNET;
      return answer('indexer', [{ id: isAlgorand ? chain.newest : 'old' }]);
    });
  jest
    .spyOn(NetworkService.prototype, 'getNodeAccount')
    .mockImplementation(() => answer('node', { amount: chain.coins, holdings: [] }));
  jest
    .spyOn(LodanApiService.prototype, 'getArc200Transfers')
    .mockImplementation(() =>
      answer('tokens', { transfers: [{ transactionId: chain.newestToken }] }),
    );
  const showBalance = (isComplete: boolean) => {
    const multiNetworkBalance = { sourceNetworks: isComplete ? AVAILABLE_NETWORKS : [] } as never;
    const accountStates = { [account!.id]: { ...newAccountState, multiNetworkBalance } };
    useWalletStore.setState({ accountStates });
  };
  showBalance(true);
  const onFound = jest.fn();
  await render(<NewTransactions accountId={account!.id} onFound={onFound} />);
  /** How often the balances are reloaded until the next time that somebody looks, and in the minute after it. */
  const reloads = async () => {
    onFound.mockClear();
    await later(20);
    const first = onFound.mock.calls.length;
    for (let tick = 0; tick < 3; tick++) await later(20);
    return [first, onFound.mock.calls.length - first];
  };
  return { chain, isUp, showBalance, reloads, ask };
}

test('only new transactions on one of the networks reload the balances', async () => {
  const { chain, reloads, ask } = await watch();
  expect(await reloads()).toEqual([1, 0]); // some may have been made since the balances were loaded
  expect(await reloads()).toEqual([0, 0]);
  chain.newest = 'a payment';
  expect(await reloads()).toEqual([1, 0]);
  chain.newestToken = 'a token transfer';
  expect(await reloads()).toEqual([1, 0]);

  await act(() => authStore.setState({ isLocked: true }));
  ask.mockClear();
  await later(100);
  expect(ask).not.toHaveBeenCalled();
});

test('while the indexer is down, the node tells whether the coins and assets have changed', async () => {
  const { chain, isUp, reloads } = await watch();
  await reloads();
  isUp.indexer = false;
  expect(await reloads()).toEqual([1, 0]); // the node had not been asked before
  chain.coins = 6n;
  expect(await reloads()).toEqual([1, 0]);
  isUp.indexer = true;
  expect(await reloads()).toEqual([0, 0]);
});

test.each([
  ['without a connection', { indexer: false, node: false, tokens: false }],
  ['while the service for tokens is down', { tokens: false }],
])(
  '%s, the balances are reloaded until they say so, but less and less often',
  async (_, changes) => {
    const { isUp, showBalance, reloads, chain } = await watch();
    await reloads();
    Object.assign(isUp, changes);
    expect(await reloads()).toEqual([1, 2]);
    expect(await reloads()).toEqual([0, 1]);
    showBalance(false);
    expect(await reloads()).toEqual([0, 0]);
    chain.newest = 'a payment';
    expect(await reloads()).toEqual(isUp.indexer ? [1, 0] : [0, 0]);
  },
);
