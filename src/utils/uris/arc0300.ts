import { bytesToHex } from '@noble/hashes/utils.js';
import { getEd25519 } from '@/utils/codecs/ed25519';
import { decodeBase64Url, encodeBase64Url } from './base64Url';
import { splitQuery } from './query';

/** The content of an ARC-0300 URI. It may contain private keys, so never log or store such a URI. */
export type Arc0300AccountImport =
  | { kind: 'standard'; entries: { privateKeyBase64: string; name?: string }[] }
  | { kind: 'watch'; entries: { address: string }[] };

const SEED_BYTES = 32;
const KEY_BYTES = 64;

/**
 * Reads, for example, "avm://account/import?privatekey=7xA…&name=Savings" (the key in base64url) or
 * "avm://account/import?address=SGSD…&address=KC7Y…".
 */
export function parseArc0300AccountImportUri(text: string): Arc0300AccountImport | undefined {
  const rest = /^(?:avm|algorand):\/\/(.+)$/i.exec(text.trim())?.[1];
  if (!rest) return undefined;
  const { path, query } = splitQuery(rest);
  const [first, second] = path.split('/').filter(Boolean);
  if (first !== 'account' || second !== 'import') return undefined;

  const keys = query.get('privatekey');
  if (keys) {
    const names = query.get('name') ?? [];
    const entries = keys.map((key, index) => ({
      privateKeyBase64: key.trim(),
      name: names[index],
    }));
    return { kind: 'standard', entries };
  }
  const entries = query.get('address')?.map((address) => ({ address }));
  return entries && { kind: 'watch', entries };
}

export const isArc0300AccountImportUri = (text: string): boolean =>
  parseArc0300AccountImportUri(text) !== undefined;

/** Returns the seed followed by the public key. A URI may contain only the seed. The caller must wipe the bytes. */
export function decodeArc0300Key(keyText: string): Uint8Array {
  const bytes = decodeBase64Url(keyText);
  if (bytes.length === KEY_BYTES) return bytes;
  try {
    if (bytes.length !== SEED_BYTES) {
      throw new Error(`Unsupported ARC-0300 private key length: ${bytes.length} bytes`);
    }
    const key = new Uint8Array(KEY_BYTES);
    key.set(bytes);
    key.set(getEd25519().getPublicKey(bytes), SEED_BYTES);
    return key;
  } finally {
    bytes.fill(0);
  }
}

export function normalizeBase64ToHex(keyText: string): string {
  const key = decodeArc0300Key(keyText);
  const digits = bytesToHex(key);
  key.fill(0);
  return digits;
}

export function generateArc0300AccountExportUri(account: {
  privateKeyBytes: Uint8Array;
  name?: string;
}): string {
  const { privateKeyBytes: key, name } = account;
  if (key.length !== KEY_BYTES) {
    throw new Error(`Invalid private key length: expected 64 bytes, got ${key.length}`);
  }
  const uri = `avm://account/import?privatekey=${encodeBase64Url(key)}`;
  return name ? `${uri}&name=${encodeURIComponent(name)}` : uri;
}
