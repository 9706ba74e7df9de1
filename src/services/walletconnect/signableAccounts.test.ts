import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';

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
