/*
 * Checks that `findSpendingWarnings` names just the network where this wallet can't sign, and
 * stays silent for an account whose key it holds, even during an outage.
 */
import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';

const { running, account, injectFault } = walletOnDevnet('alice');
const stranger = person('a stranger').address;

async function titlesOf(address: string) {
  const { findSpendingWarnings } = await import('./spendingWarnings');
  return (await findSpendingWarnings(address)).map(({ title }) => title);
}

test('warns about an account that a stranger has rekeyed to this wallet on one network only', async () => {
  const { zun, algorand } = running.devnet.world.chains;
  // Funded on both chains, so the rekey is the only difference between them.
  for (const chain of [zun, algorand]) mintCoins(chain, stranger, 5_000_000n);
  rekey(zun, stranger, account('alice').address);
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  await addWatchAccount({ address: stranger });
  expect(await titlesOf(stranger)).toEqual([
    'What arrives here on Algorand can’t be spent from this wallet',
  ]);
  expect(await titlesOf(account('alice').address)).toEqual([]);
});

test('does not warn about an own account while a network does not respond', async () => {
  // The failed lookup falls back to the last known auth address. Alice has none, so her own key
  // still counts as the signer and no reason arises.
  await injectFault({ path: '/algorand/*', kind: 'status', status: 503 });
  expect(await titlesOf(account('alice').address)).toEqual([]);
});
