import { errorMessage } from '@/utils/errors/errorMessage';
import { phraseToSeed } from '@/utils/codecs/recoveryPhrase';
import {
  accountOf,
  generateSecretKey,
  parsePrivateKey,
  phraseOfSecretKey,
  secretKeyFromPhrase,
} from '@/services/keyStore/keyMaterial';

/** What a key tells of its account; none of these operations stores anything. */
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
  return describing(generateSecretKey(), (secretKey) => ({
    account: accountOf(secretKey),
    mnemonic: phraseOfSecretKey(secretKey),
  }));
}

export function importFromMnemonic(phrase: string): PublicAccount {
  if (!phrase || typeof phrase !== 'string') throw new Error('Mnemonic must be a non-empty string');
  const cleaned = cleanMnemonic(phrase);
  if (cleaned.split(' ').length !== 25) {
    throw new Error('Invalid mnemonic: must contain exactly 25 words');
  }
  return describing(decoded(cleaned), accountOf);
}

export function importFromPrivateKey(digits: string): PublicAccount {
  if (!digits || typeof digits !== 'string') {
    throw new Error('Private key must be a non-empty string');
  }
  return describing(parsePrivateKey(digits), accountOf);
}

export function cleanMnemonic(text: string): string {
  return text.trim().toLowerCase().split(/\s+/).join(' ');
}

/** Takes the text as it is: clean it before. */
export function validateMnemonic(phrase: string): boolean {
  try {
    phraseToSeed(phrase).fill(0);
    return true;
  } catch {
    return false;
  }
}

function decoded(phrase: string): Uint8Array {
  try {
    return secretKeyFromPhrase(phrase);
  } catch (cause) {
    throw new Error(`Invalid mnemonic phrase: ${errorMessage(cause)}`, { cause });
  }
}

function describing<T>(secretKey: Uint8Array, describe: (secretKey: Uint8Array) => T): T {
  try {
    return describe(secretKey);
  } finally {
    secretKey.fill(0);
  }
}
