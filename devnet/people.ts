import { mnemonicFromSeed, mnemonicToSecretKey } from 'algosdk';
import { createHash } from 'node:crypto';

export interface Person {
  name: string;
  address: string;
  /** 25 words, to import the account into a wallet */
  mnemonic: string;
  secretKey: Uint8Array;
}

/** The same text always makes the same account: its key is the hash of "zun devnet: " and the text. */
export function person(name: string): Person {
  const seed = createHash('sha256').update(`zun devnet: ${name}`).digest();
  const mnemonic = mnemonicFromSeed(seed);
  const { addr, sk } = mnemonicToSecretKey(mnemonic);
  return { name, address: addr.toString(), mnemonic, secretKey: sk };
}
