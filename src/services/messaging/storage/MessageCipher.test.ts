import { crashingStores } from '~/tests/support/crashingStores';
import { getStorageKeys } from './messageStorage';
import { MessageCipher } from './MessageCipher';

test('all messages of many years are encrypted at once, each with a nonce of its own', async () => {
  const { secure } = crashingStores();
  secure.set(getStorageKeys('A').textKey, Buffer.alloc(32, 7).toString('base64'));
  const texts = Array<string>(3_000).fill('same');
  const sealed = await new MessageCipher('A').encrypt(texts);
  expect(new Set(sealed).size).toBe(texts.length);
  expect(await new MessageCipher('A').decrypt(sealed!)).toEqual(texts);
});
