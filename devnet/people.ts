import { encodeAddress, mnemonicFromSeed } from 'algosdk';
import { createHash, createPrivateKey, createPublicKey } from 'node:crypto';
import type { KeyObject } from 'node:crypto';

export interface Person {
  name: string;
  address: string;
  /** 25 words, to import the account into a wallet */
  mnemonic: string;
  secretKey: Uint8Array;
}

/** The DER header before an Ed25519 seed (RFC 8410) */
const PKCS8_PREFIX = Buffer.from('302e020100300506032b657004220420', 'hex');

/** The key is derived from the name, so the same name always gets the same account. */
export function person(name: string): Person {
  const seed = createHash('sha256').update(`zun devnet: ${name}`).digest();
  const publicKey = createPublicKey(privateKeyOf(seed))
    .export({ format: 'der', type: 'spki' })
    .subarray(-32);
  return {
    name,
    address: encodeAddress(publicKey),
    mnemonic: mnemonicFromSeed(seed),
    secretKey: new Uint8Array([...seed, ...publicKey]),
  };
}

/** Converts a key, of which the first 32 bytes are the seed, for Node's crypto module. */
export function privateKeyOf(secretKey: Uint8Array): KeyObject {
  const key = Buffer.concat([PKCS8_PREFIX, secretKey.subarray(0, 32)]);
  return createPrivateKey({ key, format: 'der', type: 'pkcs8' });
}
