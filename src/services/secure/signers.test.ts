/*
 * Follows one watched account through the results of `findControl` on a simulated network: rekeyed
 * to alice on one chain, then funded on the other, then with that other chain failing.
 */
import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';

const { running, account, injectFault } = walletOnDevnet('alice');
const stranger = person('a stranger').address;

test('a stranger keeps control of an account that is rekeyed on one network, once it is used on the other', async () => {
  const { world } = running.devnet;
  const { zun, algorand } = world.chains;
  world.welcome = false; // an account gets no coins by being looked at
  mintCoins(zun, stranger, 5_000_000n);
  rekey(zun, stranger, account('alice').address);
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  const { findControl } = await import('./signers');
  const added = await addWatchAccount({ address: stranger });
  const control = (other: string) => ({ 'zun-mainnet': 'signs', 'algorand-mainnet': other });
  // No coins on Algorand, and alice's key signs on the other network: "unused".
  expect(await findControl(added)).toEqual(control('unused'));
  mintCoins(algorand, stranger, 5_000_000n);
  // Any balance above zero turns "unused" into "lost".
  expect(await findControl(added)).toEqual(control('lost'));
  // A failed lookup leaves the network out of the result, rather than keeping its last value.
  await injectFault({ path: '/algorand/*', kind: 'status', status: 503 });
  expect(await findControl(added)).toEqual({ 'zun-mainnet': 'signs' });
});
