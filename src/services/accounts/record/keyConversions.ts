/*
 * Turns recovery phrases and private keys into the public data of their accounts, and generates
 * new keys. Input is checked and decoded to a secret key, which `withKeyWiping` lends to a reader
 * and then overwrites, so callers never receive the key's bytes.
 */
import { errorMessage } from '@/utils/errors/errorMessage';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import { phraseToSeed } from '@/utils/codecs/recoveryPhrase';
import {
  accountOf,
  generateSecretKey,
  parsePrivateKey,
  phraseOfSecretKey,
  secretKeyFromPhrase,
} from '@/services/keyStore/keyMaterial';

/** The public data of a key's account. No function in this file stores anything. */
export interface PublicAccount {
  address: string;
  publicKey: Uint8Array;
}

export interface GeneratedWallet {
  account: PublicAccount;
  /** 25 words with single spaces. */
  mnemonic: string;
}

export function generateWallet(): GeneratedWallet {
  return withKeyWiping(generateSecretKey(), (secretKey) => ({
    account: accountOf(secretKey),
    mnemonic: phraseOfSecretKey(secretKey),
  }));
}

export function importFromMnemonic(phrase: string): PublicAccount {
  if (!phrase || typeof phrase !== 'string') throw new Error('Mnemonic must be a non-empty string');
  const cleaned = cleanMnemonic(phrase);
  // Counted after cleaning, so that line breaks or double spaces between words don't add to the
  // number.
  if (cleaned.split(' ').length !== 25) {
    throw new Error('Invalid mnemonic: must contain exactly 25 words');
  }
  return withKeyWiping(decodePhrase(cleaned), accountOf);
}

export function importFromPrivateKey(digits: string): PublicAccount {
  if (!digits || typeof digits !== 'string') {
    throw new Error('Private key must be a non-empty string');
  }
  return withKeyWiping(parsePrivateKey(digits), accountOf);
}

export const cleanMnemonic = (text: string): string =>
  BIP39Utils.getMnemonicFromWords(text.split(/\s+/));

/** Expects a phrase that was normalised by `cleanMnemonic`. */
export function validateMnemonic(phrase: string): boolean {
  try {
    // Only whether decoding throws matters, so the seed is overwritten at once.
    phraseToSeed(phrase).fill(0);
    return true;
  } catch {
    return false;
  }
}

function decodePhrase(phrase: string): Uint8Array {
  try {
    return secretKeyFromPhrase(phrase);
  } catch (cause) {
    throw new Error(`Invalid mnemonic phrase: ${errorMessage(cause)}`, { cause });
  }
}

/**
 * `read` must be synchronous and must not return the array or a view of it: the bytes are zero as
 * soon as it returns.
 */
function withKeyWiping<T>(secretKey: Uint8Array, read: (secretKey: Uint8Array) => T): T {
  try {
    return read(secretKey);
  } finally {
    // In `finally`, so that the key is also overwritten if `read` throws.
    secretKey.fill(0);
  }
}
