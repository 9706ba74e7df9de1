import { crashingStores } from '~/tests/support/crashingStores';
import { mailKeysOf } from './mailStorage';
import { TextSeal } from './TextSeal';

test('all messages of many years are encrypted at once, each with a nonce of its own', async () => {
  const { secure } = crashingStores();
  secure.set(mailKeysOf('A').textKey, Buffer.alloc(32, 7).toString('base64'));
  const texts = Array<string>(3_000).fill('same');
  const sealed = await new TextSeal('A').seal(texts);
  expect(new Set(sealed).size).toBe(texts.length);
  expect(await new TextSeal('A').open(sealed!)).toEqual(texts);
});
