import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { RekeyInfo } from '@/services/network/types';

const { running, account } = walletOnDevnet('alice', 'bob');

test('an account is only shared on the networks where this wallet signs for it', async () => {
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  const { getSignableAccounts } = await import('./signableAccounts');
  const [alice, bob] = [account('alice'), account('bob')];
  const [watched, pension] = [
    await addWatchAccount({ address: person('watched').address }),
    await addWatchAccount({ address: person('pension').address }),
  ];
  const { algorand } = running.devnet.world.chains;
  rekey(algorand, alice.address, person('a stranger').address);
  mintCoins(algorand, pension.address, 1_000_000n);
  rekey(algorand, pension.address, bob.address);
  expect(await getSignableAccounts([alice, watched, pension, bob])).toEqual([
    { account: alice, networks: ['zun-mainnet'] },
    { account: pension, networks: ['algorand-mainnet'] },
    { account: bob, networks: ['zun-mainnet', 'algorand-mainnet'] },
  ]);
});

test('an account that another key controls is not shared because its network answers late', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  const { getSignableAccounts } = await import('./signableAccounts');
  let answer = (_: RekeyInfo) => {};
  const late = new Promise<RekeyInfo>((resolve) => (answer = resolve));
  jest.spyOn(running.NetworkService.prototype, 'getAccountRekeyInfo').mockReturnValue(late);
  const found = getSignableAccounts([account('alice'), account('bob')]);
  await jest.advanceTimersByTimeAsync(8_000);
  answer({ isRekeyed: true, authAddress: person('a stranger').address });
  expect(await found).toEqual([]);
  jest.useRealTimers();
});

test('accounts whose keys can’t be read now are not said to be unable to sign', async () => {
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { getSignableAccounts } = await import('./signableAccounts');
  jest.spyOn(AccountSecureStorage, 'hasKey').mockRejectedValue(new Error('Busy'));
  await expect(getSignableAccounts([account('alice')])).rejects.toThrow('Busy');
});
