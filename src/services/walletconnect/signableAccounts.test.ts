import { rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';

const { running, account } = walletOnDevnet('alice', 'bob');

test('an account that a stranger’s key controls on one network can only be shared on the other', async () => {
  const [alice, bob] = [account('alice'), account('bob')];
  rekey(running.devnet.world.chains.algorand, alice.address, person('a stranger').address);
  const { getSignableAccounts } = await import('./signableAccounts');
  const watched = { ...bob, type: 'watch', source: 'manual_import' } as const;
  expect(await getSignableAccounts([alice, watched, bob])).toEqual([
    { account: alice, networks: ['zun-mainnet'] },
    { account: bob, networks: ['zun-mainnet', 'algorand-mainnet'] },
  ]);
});
