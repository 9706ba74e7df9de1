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

/** Opens an account's messages and signs nothing. It belongs to the cache, which may wipe it at any `await`. */
export interface MessagingKeyPair {
  secretKey: Uint8Array;
  publicKey: Uint8Array;
  accountAddress: string;
  /** ms since the epoch */
  derivedAt: number;
}

const pairs = new Map<string, MessagingKeyPair>();
let clearings = 0;

/** The account's pair. Its own key is released for that, unless the pair is still held. */
export async function releaseMessagingKeyPair(
  account: { id: string; address: string },
  pin?: string,
): Promise<MessagingKeyPair> {
  const clearingsBefore = clearings;
  const secretKey = await AccountSecureStorage.getPrivateKey(account.id, pin);
  try {
    // A prompt stays open for as long as it likes, and the account may have gone meanwhile
    if (clearings !== clearingsBefore) throw new Error('The accounts have changed. Try again.');
    return deriveMessagingKeyPairFromSecret(secretKey, account.address);
  } finally {
    secretKey.fill(0);
  }
}

/**
 * The challenge is signed bare, without the prefix that the chain's tools put before arbitrary data. Its
 * signature is as good as the pair itself: nothing else in the wallet may sign bare bytes.
 */
export function deriveMessagingKeyPairFromSecret(
  accountKey: Uint8Array,
  accountAddress: string,
): MessagingKeyPair {
  const held = getCachedKeyPair(accountAddress);
  if (held) return held;
  const derivedAt = Date.now();
  const seed = accountKey.slice(0, 32);
  const signature = getEd25519().sign(utf8ToBytes(createMessagingChallenge(accountAddress)), seed);
  const pair = { ...deriveKeyPairFromSignature(signature), accountAddress, derivedAt };
  clean(seed, signature);
  pairs.set(accountAddress, pair);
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
  const pair = pairs.get(address);
  if (!pair) return undefined;
  // A clock that was set back must not make a pair last longer
  const age = Date.now() - pair.derivedAt;
  if (age >= 0 && age < MESSAGING_KEY_CACHE_TTL_MS) return pair;
  drop(address);
  return undefined;
}

/** Without an address, every account's. */
export function clearCachedKey(address?: string): void {
  clearings++;
  for (const held of address ? [address] : [...pairs.keys()]) drop(held);
}

/** No clamped scalar ends in a zero byte. */
export const isWiped = ({ secretKey }: MessagingKeyPair) => secretKey[31] === 0;

function drop(address: string): void {
  const pair = pairs.get(address);
  if (pair) clean(pair.secretKey, pair.publicKey);
  pairs.delete(address);
}
