import type { DatabaseSync } from 'node:sqlite';
import { setTimeout as wait } from 'node:timers/promises';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { createWallet } from './wallet';

let devnet: Devnet;
beforeAll(async () => void (devnet = await startDevnet()));
afterAll(() => devnet.close());

/** Lets a database grow no more, and uses up what its pages have left. */
function fill(database: DatabaseSync): void {
  database.exec('PRAGMA max_page_count = 1');
  for (const size of [1000, 100, 10, 1])
    try {
      for (;;)
        database.exec(`INSERT INTO storage VALUES (hex(randomblob(8)), hex(randomblob(${size})))`);
    } catch {
      // It is full
    }
}

test('on a full phone, a new account is not stored, and the reason is given', async () => {
  const phone = await createWallet('android', devnet.url);
  const databases = [...phone.storage.databases.values()];
  const storeNewAccount = async () => {
    await phone.tap("I've Saved My Recovery Phrase");
    await phone.answer("Yes, I've Saved It");
    while (phone.dialogs.visible.length === 0) await wait(20);
    return phone.dialogs.visible[0]!.message;
  };
  await phone.tap(/^Account selector/);
  await phone.tap('Add account');
  await phone.tap('Create New Account');
  await phone.tap('Generate New Account');
  await phone.find("I've Saved My Recovery Phrase");

  databases.forEach(fill);
  expect(await storeNewAccount()).toMatch('storage is full');
  await phone.answer('OK');
  for (const database of databases) database.exec('PRAGMA max_page_count = 1000000');
  expect(await storeNewAccount()).toBe('New account created successfully!');
});
