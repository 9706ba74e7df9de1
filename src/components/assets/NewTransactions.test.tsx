import { act, render } from '@testing-library/react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { TransactionRecord } from '@/services/network/types';
import { authStore } from '@/stores/auth/lockState';
import { NewTransactions } from './NewTransactions';

const later = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('new transactions reload the balances, and so does a network that does not answer', async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  const newest = { [NetworkId.ZUN_MAINNET]: 0, [NetworkId.ALGORAND_MAINNET]: 0 };
  let isOnline = true;
  let hasTokenService = true;
  const ask = jest
    .spyOn(NetworkService.prototype, 'getAllTransactionHistory')
    .mockImplementation(async function (this: NetworkService) {
      if (!isOnline || !hasTokenService) throw new Error('No network');
      const until = newest[this.getCurrentNetworkId()];
      return {
        transactions: [],
        spans: [
          { since: 0, until },
          { since: 0, until: 7 },
        ],
      };
    });
  jest.spyOn(NetworkService.prototype, 'getTransactionHistory').mockImplementation(async function (
    this: NetworkService,
  ) {
    if (!isOnline) throw new Error('No network');
    return [{ timestamp: newest[this.getCurrentNetworkId()] } as TransactionRecord];
  });
  const onFound = jest.fn();
  const foundAfter = async (seconds: number) => {
    onFound.mockClear();
    await later(seconds);
    return onFound.mock.calls.length;
  };
  await render(<NewTransactions accountId={account!.id} onFound={onFound} />);

  expect(await foundAfter(21)).toBe(1); // some may have been made since the balances were loaded
  expect(await foundAfter(100)).toBe(0);
  newest[NetworkId.ALGORAND_MAINNET] = 1000;
  expect(await foundAfter(100)).toBe(1);

  isOnline = false;
  expect(await foundAfter(100)).toBe(1);
  isOnline = true;
  expect(await foundAfter(100)).toBe(0);

  hasTokenService = false;
  expect(await foundAfter(100)).toBe(0);
  newest[NetworkId.ZUN_MAINNET] = 2000;
  expect(await foundAfter(100)).toBe(1);
  hasTokenService = true;
  expect(await foundAfter(100)).toBe(0);

  await act(() => authStore.setState({ isLocked: true }));
  ask.mockClear();
  await later(100);
  expect(ask).not.toHaveBeenCalled();
});
