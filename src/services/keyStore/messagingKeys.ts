import { x25519 } from '@noble/curves/ed25519.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { clean, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

import {
  createMessagingChallenge,
  KDF_DOMAIN_DECRYPTION_KEY,
  MESSAGING_KEY_CACHE_TTL_MS,
} from '@/services/model/messagingConstants';
import { getEd25519 } from '@/utils/codecs/ed25519';
import { AccountSecureStorage } from './AccountSecureStorage';

/**
 * Decrypts an account's messages and can't sign transactions. Don't keep it across an `await`: the cache may wipe it at
 * any time.
 */
export interface MessagingKeyPair {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
  accountAddress: string;
  /** ms since the epoch */
  derivedAt: number;
}

const cache = new Map<string, MessagingKeyPair>();
let clearCount = 0;

/** Returns the account's messaging keys, which are derived from its secret key. */
export async function releaseMessagingKeyPair(
  account: { id: string; address: string },
  pin?: string,
): Promise<MessagingKeyPair> {
  const clearCountBefore = clearCount;
  const secretKey = await AccountSecureStorage.getPrivateKey(account.id, pin);
  try {
    // The account may have been deleted while the biometric prompt was open
    if (clearCount !== clearCountBefore) throw new Error('The accounts have changed. Try again.');
    return deriveMessagingKeyPairFromSecret(secretKey, account.address);
  } finally {
    secretKey.fill(0);
  }
}

/**
 * The challenge is signed without the prefix that the chain's tools put before arbitrary data. Whoever gets this
 * signature can derive the keys from it, so nothing else in the wallet may sign bytes without a prefix.
 */
export function deriveMessagingKeyPairFromSecret(
  accountKey: Uint8Array,
  accountAddress: string,
): MessagingKeyPair {
  const cached = getCachedKeyPair(accountAddress);
  if (cached) return cached;
  const derivedAt = Date.now();
  const seed = accountKey.slice(0, 32);
  const signature = getEd25519().sign(utf8ToBytes(createMessagingChallenge(accountAddress)), seed);
  const pair = { ...deriveKeyPairFromSignature(signature), accountAddress, derivedAt };
  clean(seed, signature);
  cache.set(accountAddress, pair);
  return pair;
}

function deriveKeyPairFromSignature(signature: Uint8Array) {
  if (signature.length !== 64)
    throw new Error(`Invalid signature length: expected 64 bytes, got ${signature.length}`);
  const input = concatBytes(utf8ToBytes(KDF_DOMAIN_DECRYPTION_KEY), signature);
  const digest = sha512(input);
  const secretKey = digest.slice(0, 32);
  clean(input, digest);
  secretKey[0]! &= 0xf8;
  secretKey[31] = (secretKey[31]! & 0x7f) | 0x40;
  return { secretKey, publicKey: x25519.getPublicKey(secretKey) };
}

export function getCachedKeyPair(address: string): MessagingKeyPair | undefined {
  const pair = cache.get(address);
  if (!pair) return undefined;
  // The age is negative if the clock was set back
  const age = Date.now() - pair.derivedAt;
  if (age >= 0 && age < MESSAGING_KEY_CACHE_TTL_MS) return pair;
  wipe(address);
  return undefined;
}

/** Clears the keys of one account, or of all accounts. */
export function clearCachedKey(address?: string): void {
  clearCount++;
  for (const cachedAddress of address ? [address] : [...cache.keys()]) wipe(cachedAddress);
}

/** The last byte of a valid X25519 key is never zero. */
export const isWiped = ({ secretKey }: MessagingKeyPair) => secretKey[31] === 0;

function wipe(address: string): void {
  const pair = cache.get(address);
  if (pair) clean(pair.secretKey, pair.publicKey);
  cache.delete(address);
}
