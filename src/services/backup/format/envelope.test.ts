import { hexToBytes } from '@noble/hashes/utils.js';

import vectors from '~/tests/fixtures/backups.json';
import { crypto } from '@/platform/adapters';
import { type BackupEnvelope, decryptBackup, encryptBackup, envelopeText } from './envelope';

afterEach(() => jest.restoreAllMocks());

test.each(vectors)('reads and writes the file of $name exactly', async (vector) => {
  const envelope: BackupEnvelope = JSON.parse(vector.file);
  expect(await decryptBackup(envelope, vector.password)).toBe(vector.payload);
  jest
    .spyOn(crypto, 'getRandomBytes')
    .mockResolvedValueOnce(hexToBytes(envelope.salt))
    .mockResolvedValueOnce(hexToBytes(envelope.iv));
  expect(envelopeText(await encryptBackup(vector.payload, vector.password))).toBe(vector.file);
});

test('every file has a new salt and IV', async () => {
  const [one, other] = [await encryptBackup('{}', 'same'), await encryptBackup('{}', 'same')];
  expect(one.salt).not.toBe(other.salt);
  expect(one.iv).not.toBe(other.iv);
});

const { file, password } = vectors[1]!;
const valid: BackupEnvelope = JSON.parse(file);

test.each<[object, string]>([
  [{ format: 'other' }, 'INVALID_FILE_FORMAT'],
  [{ version: '1' }, 'VERSION_MISMATCH'],
  [{ hmac: valid.hmac.toUpperCase() }, 'INTEGRITY_CHECK_FAILED'],
  [{ ciphertext: valid.ciphertext.slice(0, -4) }, 'INTEGRITY_CHECK_FAILED'],
  [{ ciphertext: 7 }, 'DECRYPTION_FAILED'],
  [{ salt: undefined }, 'DECRYPTION_FAILED'],
  [{ iv: '00' }, 'DECRYPTION_FAILED'],
  [{ iv: '00'.repeat(16) }, 'DECRYPTION_FAILED'],
])('rejects a file with %j', async (changes, code) => {
  await expect(decryptBackup({ ...valid, ...changes }, password)).rejects.toMatchObject({ code });
});

test.each([
  ['one character or two', 'Crème brûlée', 'NFC', 'NFD'],
  ['two characters or one', 'Việt Nam 가나', 'NFD', 'NFC'],
])('accepts the password with each accented letter as %s', async (_, text, written, typed) => {
  const envelope = await encryptBackup('{}', text.normalize(written));
  expect(await decryptBackup(envelope, text.normalize(typed))).toBe('{}');
  await expect(decryptBackup(envelope, `${text.normalize(typed)}.`)).rejects.toMatchObject({
    code: 'INTEGRITY_CHECK_FAILED',
  });
});

test('rejects an empty payload', async () => {
  await expect(decryptBackup(await encryptBackup('', password), password)).rejects.toThrow(
    'Decryption failed - invalid result',
  );
});
