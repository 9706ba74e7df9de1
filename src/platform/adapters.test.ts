import { untypedStorage } from '~/tests/support/untypedStorage';
import { alert, crypto, deviceId, secureStorage, storage } from './adapters';
import { detectPlatform } from './device/detectPlatform';
import { dialogQueue } from './dialogs/dialogQueue';
import { pbkdf2Sha256 } from './crypto/kdf';

afterEach(() => {
  globalThis.ZUN_FINGERPRINT = undefined;
  jest.restoreAllMocks();
});

describe('key-value stores', () => {
  test('each keeps its own values', async () => {
    await storage.setItem('a', '1');
    await untypedStorage.setItem('a', 'other');
    await untypedStorage.multiSet([
      ['b', '2'],
      ['c', ''],
    ]);

    expect(await storage.getItem('a')).toBe('1');
    expect(await storage.getItem('never written')).toBeNull();
    expect(await untypedStorage.multiGet(['c', 'x', 'a'])).toEqual([
      ['c', ''],
      ['x', null],
      ['a', 'other'],
    ]);

    await untypedStorage.multiRemove([]);
    await untypedStorage.multiRemove(['a', 'x', 'b']);
    expect(await untypedStorage.getAllKeys()).toEqual(['c']);
  });

  test('every write calls multiSet or multiRemove, which tests can replace', async () => {
    jest.spyOn(storage, 'multiSet').mockRejectedValue(new Error('disk full'));
    jest.spyOn(storage, 'multiRemove').mockRejectedValue(new Error('disk full'));
    await expect(storage.setItem('a', '2')).rejects.toThrow('disk full');
    await expect(storage.removeItem('a')).rejects.toThrow('disk full');
  });
});

describe('secure storage', () => {
  test('keeps secrets, encrypted in the browser’s database', async () => {
    await secureStorage.setItem('secret', 'pässword');
    expect(await secureStorage.getItem('secret')).toBe('pässword');

    const raw = await new Promise<unknown>((resolve, reject) => {
      const request = indexedDB.open('secure');
      request.onerror = () => reject(request.error);
      request.onsuccess = () => {
        const read = request.result.transaction('entries').objectStore('entries').get('secret');
        read.onsuccess = () => resolve(read.result);
      };
    });
    const { ciphertext } = raw as { ciphertext: ArrayBuffer };
    expect(Buffer.from(ciphertext).toString('utf8')).not.toContain('ssword');

    await secureStorage.deleteItem('secret');
    expect(await secureStorage.getItem('secret')).toBeNull();
  });

  test('getItemWithAuth reads only after a successful biometric prompt', async () => {
    await secureStorage.setItem('guarded', 'value');
    const read = jest.spyOn(secureStorage, 'getItem');
    const prompts: string[] = [];
    let recognised = false;
    globalThis.ZUN_FINGERPRINT = (prompt) => {
      prompts.push(prompt);
      return recognised;
    };
    const get = () => secureStorage.getItemWithAuth('guarded', { prompt: 'Sign the payment' });

    await expect(get()).rejects.toThrow('Biometric authentication failed');
    expect(read).not.toHaveBeenCalled();
    recognised = true;
    expect(await get()).toBe('value');
    expect(prompts).toEqual(['Sign the payment', 'Sign the payment']);

    globalThis.ZUN_FINGERPRINT = undefined;
    await expect(get()).rejects.toThrow('not_available');
  });
});

// Stored account keys can only be decrypted while these digests stay the same
test.each([
  ['', 'e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855'],
  ['abc', 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad'],
  ['é€', 'f0165711145fd4315008feb1f589eb75f63fb382417be0782a1c1cab418bc0c4'],
])('sha256 of "%s" never changes', async (text, digest) => {
  expect(await crypto.sha256(text)).toBe(digest);
});

test('random values differ and have the right form', async () => {
  expect(await crypto.getRandomBytes(24)).toHaveLength(24);
  const uuid = crypto.randomUUID();
  expect(uuid).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  expect(crypto.randomUUID()).not.toBe(uuid);
});

test('keys are derived by PBKDF2 with HMAC-SHA256', async () => {
  const bytes = (text: string) => new TextEncoder().encode(text);
  const key = await pbkdf2Sha256(bytes('password'), bytes('salt'), 4096, 32);
  expect(Buffer.from(key).toString('hex')).toBe(
    'c5e478d59288c841aa530db6845c4c8d962893a001ce4e11a4963873aa98134a',
  );
});

test('the device id is created once, and a failed read creates no other one', async () => {
  const read = jest.spyOn(secureStorage, 'getItem');
  const write = jest.spyOn(secureStorage, 'setItem');
  read.mockRejectedValueOnce(new Error('keystore locked'));
  await expect(deviceId.getDeviceId()).rejects.toThrow('keystore locked');
  expect(write).not.toHaveBeenCalled();

  const [one, two] = await Promise.all([deviceId.getDeviceId(), deviceId.getDeviceId()]);
  expect(one).toBe(two);
  expect(await secureStorage.getItem('zun_device_id')).toBe(one);
});

test('only the native runtime is detected as a phone', () => {
  const host = globalThis as { chrome?: unknown };
  const navigator = jest.replaceProperty(globalThis, 'navigator', {
    product: 'Gecko',
  } as Navigator);
  expect(detectPlatform()).toBe('web');
  navigator.replaceValue({ product: 'ReactNative' } as Navigator);
  expect(detectPlatform()).toBe('mobile');
  host.chrome = { runtime: { id: 'abc' } };
  expect(detectPlatform()).toBe('extension');
  delete host.chrome;
});

test('an alert opens a dialog', async () => {
  await alert.show('Copied!', 'Address copied');
  expect(dialogQueue.visible()[0]).toMatchObject({ title: 'Copied!', buttons: [{ text: 'OK' }] });
});
