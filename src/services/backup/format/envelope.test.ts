import { hexToBytes } from '@noble/hashes/utils.js';

import vectors from '~/tests/fixtures/backups.json';
import { crypto } from '@/platform/adapters';
import { type BackupEnvelope, decryptBackup, encryptBackup, envelopeText } from './envelope';

afterEach(() => jest.restoreAllMocks());

test.each(vectors)('the file of $name is read, and written letter for letter', async (vector) => {
  const envelope: BackupEnvelope = JSON.parse(vector.file);
  expect(await decryptBackup(envelope, vector.password)).toBe(vector.payload);
  jest
    .spyOn(crypto, 'getRandomBytes')
    .mockResolvedValueOnce(hexToBytes(envelope.salt))
    .mockResolvedValueOnce(hexToBytes(envelope.iv));
  expect(envelopeText(await encryptBackup(vector.payload, vector.password))).toBe(vector.file);
});

test('no two files share their salt or their IV', async () => {
  const [one, other] = [await encryptBackup('{}', 'same'), await encryptBackup('{}', 'same')];
  expect(one.salt).not.toBe(other.salt);
  expect(one.iv).not.toBe(other.iv);
});

const { file, password } = vectors[1]!;
const good: BackupEnvelope = JSON.parse(file);

test.each<[object, string]>([
  [{ format: 'other' }, 'INVALID_FILE_FORMAT'],
  [{ version: '1' }, 'VERSION_MISMATCH'],
  [{ hmac: good.hmac.toUpperCase() }, 'INTEGRITY_CHECK_FAILED'],
  [{ ciphertext: good.ciphertext.slice(0, -4) }, 'INTEGRITY_CHECK_FAILED'],
  [{ ciphertext: 7 }, 'DECRYPTION_FAILED'],
  [{ salt: undefined }, 'DECRYPTION_FAILED'],
  [{ iv: '00' }, 'DECRYPTION_FAILED'],
  [{ iv: '00'.repeat(16) }, 'DECRYPTION_FAILED'],
])('a file with %j is refused', async (changes, code) => {
  await expect(decryptBackup({ ...good, ...changes }, password)).rejects.toMatchObject({ code });
});

test.each([
  ['one character, read as two', 'Crème brûlée', 'NFC', 'NFD'],
  ['two characters, read as one', 'Việt Nam 가나', 'NFD', 'NFC'],
])('an accent may be written as %s', async (_, text, written, typed) => {
  const envelope = await encryptBackup('{}', text.normalize(written));
  expect(await decryptBackup(envelope, text.normalize(typed))).toBe('{}');
  await expect(decryptBackup(envelope, `${text.normalize(typed)}.`)).rejects.toMatchObject({
    code: 'INTEGRITY_CHECK_FAILED',
  });
});

test('an empty payload is no backup', async () => {
  await expect(decryptBackup(await encryptBackup('', password), password)).rejects.toThrow(
    'Decryption failed - invalid result',
  );
});
