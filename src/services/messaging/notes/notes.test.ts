import { base64ToBytes, bytesToBase64 } from 'algosdk';

import { person } from '~/devnet/people';
import vectors from '~/tests/fixtures/messageVectors.json';
import { crypto } from '@/platform/crypto/crypto';
import { MAX_MESSAGE_BYTES } from '@/services/model/messagingConstants';
import { decryptMessageV2, encryptMessageV2, hasSmallOrder } from './encryption';
import {
  createMessageNoteV2,
  extractPublicKeyFromSecret,
  type MessagePayloadV2,
  parseMessageNoteAny,
  textToBase64,
  verifySender,
} from './messageNotes';
import { createKeyRegistrationNote, parseKeyRegistrationNote } from './registrationNotes';

const alice = person('alice');
const from = extractPublicKeyFromSecret(alice.secretKey);
const secretKey = base64ToBytes(vectors.secretKey);
const publicKey = base64ToBytes(vectors.publicKey);
const payloadOf = (note: string) =>
  parseMessageNoteAny(textToBase64(note))!.payload as MessagePayloadV2;
const hello = payloadOf(vectors.messages[1]!.note);

afterEach(() => jest.restoreAllMocks());

describe.each(vectors.messages)('the test vector %# from another library', (vector) => {
  it('is decrypted', () => {
    expect(decryptMessageV2(payloadOf(vector.note), secretKey)).toBe(vector.text);
  });

  it('is reproduced with the same random values', async () => {
    jest.spyOn(Date, 'now').mockReturnValue(vector.t);
    jest
      .spyOn(crypto, 'getRandomBytes')
      .mockImplementation(async (count) =>
        base64ToBytes(count === 24 ? vector.nonce : vector.ephemeralSecret),
      );
    const payload = await encryptMessageV2(vector.text, from, publicKey);
    expect(createMessageNoteV2(payload)).toBe(vector.note);
  });
});

it('MAX_MESSAGE_BYTES is the longest text that fits into a note', async () => {
  const sizeOf = async (bytes: number) =>
    createMessageNoteV2(await encryptMessageV2('x'.repeat(bytes), from, publicKey)).length;
  expect(await sizeOf(MAX_MESSAGE_BYTES)).toBeLessThanOrEqual(1024);
  expect(await sizeOf(MAX_MESSAGE_BYTES + 1)).toBeGreaterThan(1024);
});

it('uses a new ephemeral key and nonce for each message', async () => {
  const [one, other] = await Promise.all([1, 2].map(() => encryptMessageV2('', from, publicKey)));
  expect(one!.epk).not.toBe(other!.epk);
  expect(one!.n).not.toBe(other!.n);
});

it.each([
  ['x'.repeat(851), publicKey, 'Message too long: 851 characters (max 850)'],
  ['hi', publicKey.slice(1), 'public key length: expected 32 bytes, got 31'],
  ['hi', new Uint8Array(32), 'invalid private or public key'],
])('refuses to encrypt, case %#', async (text, key, message) => {
  await expect(encryptMessageV2(text, from, key)).rejects.toThrow(message);
});

it.each(['c', 'n', 'epk'] as const)('rejects a payload with one bit of %s changed', (field) => {
  const bytes = base64ToBytes(hello[field]);
  bytes[3]! ^= 1;
  expect(() => decryptMessageV2({ ...hello, [field]: bytesToBase64(bytes) }, secretKey)).toThrow(
    'Decryption failed - message may be corrupted or tampered',
  );
});

it('recognises a note that another account has copied', () => {
  expect(verifySender(alice.address, hello)).toBe(true);
  expect(verifySender(person('carol').address, hello)).toBe(false);
  expect(verifySender('nobody', hello)).toBe(false);
});

const old = { nonce: 'a', ciphertext: 'b', senderPubKey: 'c', timestamp: 1 };
const noteOf = (version: number, payload: unknown) =>
  `zun-msg:v${version}:${textToBase64(JSON.stringify(payload))}`;

it.each([
  [noteOf(2, { ...hello, more: true }), 2],
  [noteOf(1, old), 1],
  [noteOf(2, { ...hello, v: '2' }), undefined],
  [noteOf(2, { ...hello, t: 0 }), undefined],
  [noteOf(2, old), undefined],
  [noteOf(2, null), undefined],
  ['zun-msg:v2:%%%', undefined],
  [vectors.registrationNote, undefined],
  ['Rent for May', undefined],
])('detects the version of note %#', (note, version) => {
  expect(parseMessageNoteAny(textToBase64(note))?.version).toBe(version);
});

it('creates and parses a registration', () => {
  const read = (note: string) => parseKeyRegistrationNote(textToBase64(note));
  expect(createKeyRegistrationNote(publicKey)).toBe(vectors.registrationNote);
  expect(read(vectors.registrationNote)).toEqual(publicKey);
  expect(read(vectors.registrationNote.slice(0, -4))).toBeUndefined();
  expect(read(vectors.messages[0]!.note)).toBeUndefined();
});

it.each([
  ['00'.repeat(32), true],
  [`01${'00'.repeat(30)}80`, true], // the highest bit is ignored
  ['e0eb7a7c3b41b8ae1656e3faf19fc46ada098deb9c32b1fd866205165f49b800', true],
  [`ee${'ff'.repeat(30)}7f`, true], // the prime plus 1, which equals 1
  [`09${'00'.repeat(31)}`, false],
])('hasSmallOrder(%s) is %s', (hex, expected) => {
  expect(hasSmallOrder(Uint8Array.from(Buffer.from(hex, 'hex')))).toBe(expected);
});
