/*
 * Checks what the journal drops, ends or keeps when it is read, updated and cleaned up. The tests
 * share one journal, which reads the storage only once and then works from memory. So the first
 * test has to write to the storage before anything uses the journal, and the later ones begin with
 * `clear`.
 */
import { journalEntry } from '~/tests/support/journalEntry';
import { storage } from '@/platform/adapters';
import { journal } from './journal';

test('entries of another format are dropped, and the others are kept', async () => {
  const entry = journalEntry();
  const { lastValid, ...other } = entry;
  await storage.setItem('zun_send_journal', JSON.stringify([other, null, entry]));
  expect(await journal.findAll()).toEqual([entry]);
});

test('a confirmed swap tells nothing of an equal one that was given up earlier', async () => {
  await journal.clear();
  const swap = (transactionId: string, lastValid: number) =>
    journalEntry({ transactionId, lastValid, lease: { id: 'L', lastValid } });
  await journal.add({ ...swap('given up', 500), told: 'sent', isGivenUp: true });
  await journal.add(swap('next', 1000));
  // Both leases have the id L but end at 500 and 1000, so `areRivals` is false and this
  // confirmation doesn't expire the earlier swap.
  await journal.update('next', () => ({ status: 'confirmed' }));
  expect(await journal.findById('given up')).toMatchObject({ status: 'unknown' });
});

test('rekeyings that may still arrive outlive their account, as it may be imported again', async () => {
  await journal.clear();
  const rekeying = { key: 'rekey:A:zun-mainnet', isStateChange: true };
  await journal.add(journalEntry({ ...rekeying, transactionId: 'open' }));
  await journal.add(journalEntry({ ...rekeying, transactionId: 'over', status: 'confirmed' }));
  await journal.add(journalEntry({ transactionId: 'payment' }));
  await journal.forgetAccount('A');
  expect(await journal.findAll()).toMatchObject([{ transactionId: 'open' }]);
  // Nobody asks any more after a day
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 3_600_000);
  // Old entries only go when another is added. After 25 hours `open` is no longer recent, and a
  // state change of which the user was told nothing isn't watched.
  await journal.add(journalEntry({ transactionId: 'next' }));
  expect(await journal.findAll()).toMatchObject([{ transactionId: 'next' }]);
});
