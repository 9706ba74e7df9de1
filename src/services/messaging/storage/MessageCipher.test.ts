import { crashingStores } from '~/tests/support/crashingStores';
import { getStorageKeys } from './messageStorage';
import { MessageCipher } from './MessageCipher';

test('encrypts thousands of messages at once, each with its own nonce', async () => {
  const { secure } = crashingStores();
  secure.set(getStorageKeys('A').textKey, Buffer.alloc(32, 7).toString('base64'));
  const texts = Array<string>(3_000).fill('same');
  const encrypted = await new MessageCipher('A').encrypt(texts);
  expect(new Set(encrypted).size).toBe(texts.length);
  expect(await new MessageCipher('A').decrypt(encrypted!)).toEqual(texts);
});
