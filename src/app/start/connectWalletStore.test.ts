import { mockBalances, balanceOf, createWatchWallet } from '~/tests/support/walletFixture';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import { useWalletStore } from '@/stores/walletStore';
import { connectWalletStore } from './connectWalletStore';

const wallet = () => useWalletStore.getState();

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  jest.spyOn(console, 'log').mockImplementation();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('after a payment one request to each network updates both balances and the rekeying', async () => {
  const {
    accounts: [account, signer],
  } = await createWatchWallet(2);
  const { id, address } = account!;
  connectWalletStore();
  let isRekeyed = true;
  const getBalance = mockBalances(() => ({
    ...balanceOf(address, 40n),
    rekeyInfo: isRekeyed ? { isRekeyed, authAddress: signer!.address } : { isRekeyed },
  }));

  const pay = async () => {
    jest.advanceTimersByTime(60_000);
    transactionHooks.reloadBalances!([address]);
    await jest.advanceTimersByTimeAsync(1_000);
  };
  await pay();
  await wallet().loadAccountBalance(id);
  expect(getBalance).toHaveBeenCalledTimes(2);
  expect(wallet().accountStates[id]).toMatchObject({
    balance: { amount: 40n },
    multiNetworkBalance: { perNetworkAmounts: { 'zun-mainnet': 40n, 'algorand-mainnet': 40n } },
  });
  expect(wallet().wallet!.accounts[0]!.type).toBe('rekeyed');

  isRekeyed = false;
  await pay();
  expect(wallet().wallet!.accounts[0]!.type).toBe('watch');
  expect((await MultiAccountWalletService.getAccount(id)).type).toBe('watch');
});
