/*
 * Checks how messaging keys are derived, cached and wiped. The tests share one account and the
 * module's cache, so the cache is emptied after each test and the next one derives afresh.
 */
import { bytesToBase64 } from 'algosdk';

import { person } from '~/devnet/people';
import vectors from '~/tests/fixtures/messageVectors.json';
import { AccountSecureStorage } from './AccountSecureStorage';
import {
  clearCachedKey,
  deriveMessagingKeyPairFromSecret,
  getCachedKeyPair,
  releaseMessagingKeyPair,
} from './messagingKeys';

const { address, secretKey } = person('bob');
const zeros = new Uint8Array(32);

afterEach(() => {
  jest.restoreAllMocks();
  clearCachedKey();
});

it('derives the same key pair as another library, and wipes the account’s key', async () => {
  const released = secretKey.slice();
  // The mock hands over this very array, so the last assertion can see that it was wiped.
  jest.spyOn(AccountSecureStorage, 'getPrivateKey').mockResolvedValue(released);
  const pair = await releaseMessagingKeyPair({ id: 'bob', address });
  expect(bytesToBase64(pair.secretKey)).toBe(vectors.secretKey);
  expect(bytesToBase64(pair.publicKey)).toBe(vectors.publicKey);
  expect(released).toEqual(new Uint8Array(64));
});

// A pair is served up to 1,799,999 ms. At 1,800,000 ms it has expired, and at -1 the clock was set
// back.
it.each([
  [30 * 60_000 - 1, true],
  [30 * 60_000, false],
  [-1, false],
])('returns a cached key pair after %i ms: %s', (age, isCached) => {
  const pair = deriveMessagingKeyPairFromSecret(secretKey, address);
  jest.spyOn(Date, 'now').mockReturnValue(pair.derivedAt + age);
  expect(getCachedKeyPair(address)).toBe(isCached ? pair : undefined);
  // The cache holds this same object, so a refused lookup leaves zeros in it.
  expect(pair.secretKey.some(Boolean)).toBe(isCached);
});

it('wipes a cleared key pair, and rejects a derivation that was still running', async () => {
  const pair = deriveMessagingKeyPairFromSecret(secretKey, address);
  jest.spyOn(AccountSecureStorage, 'getPrivateKey').mockResolvedValue(secretKey.slice());
  // Runs as far as its first `await` and has noted the clear count by then, so the clearing below
  // makes it reject.
  const inFlight = releaseMessagingKeyPair({ id: 'bob', address });
  clearCachedKey(address);
  await expect(inFlight).rejects.toThrow();
  expect(pair.secretKey).toEqual(zeros);
  expect(getCachedKeyPair(address)).toBeUndefined();
});
