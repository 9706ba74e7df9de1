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

/** What stands before the 32 bytes of an Ed25519 key in its standard encoding */
const PKCS8_PREFIX = Buffer.from('302e020100300506032b657004220420', 'hex');

/** The same name always makes the same account: its key is the hash of "zun devnet: " and the name. */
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

/** The key as Node's own crypto wants it; it starts with the seed. */
export function privateKeyOf(secretKey: Uint8Array): KeyObject {
  const key = Buffer.concat([PKCS8_PREFIX, secretKey.subarray(0, 32)]);
  return createPrivateKey({ key, format: 'der', type: 'pkcs8' });
}
