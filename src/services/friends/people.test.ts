import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { Friend } from './friend';

const { running } = networkOnDevnet();
const [bob, buyer] = [person('bob').address, person('buyer').address];
const saved = { ilumoName: 'bob.zun', address: bob, avatar: 'saved.png' } as Friend;

test('a friend’s name is shown only for the address that was saved with it', async () => {
  const people = await import('./people');
  const { writeFriends } = await import('./storedFriends');
  const metadata = { bio: 'I lost my phone' };
  running.devnet.world.names.set('bob.zun', { name: 'bob.zun', address: buyer, metadata });

  const sold = { name: 'bob.zun', address: buyer };
  expect(await people.findProfile(buyer)).toMatchObject({ ...sold, ...metadata });
  expect(await people.findAccounts('bob.z')).toMatchObject([sold]);
  expect(await people.findAccounts(buyer)).toMatchObject([sold]);

  await writeFriends([saved]);
  expect(await people.findProfile(buyer)).toBeNull();
  const friend = { name: 'bob.zun', address: bob, avatar: 'saved.png', hasLostName: true };
  expect(await people.findPeople('bob.z')).toEqual([friend]);
  expect(await people.findAccounts('bob.z')).toEqual([friend]);
  expect(await people.findAccounts(buyer)).toEqual([{ address: buyer }]);

  await writeFriends([{ ...saved, address: buyer }]);
  expect(await people.findProfile(buyer)).toMatchObject(sold);
  expect(await people.findPeople('bob.z')).toMatchObject([sold]);
});
