import { Buffer } from 'buffer';

/** Accepts base64 and base64url, padded or not. Throws on other characters, which `Buffer` would silently skip. */
export function decodeBase64Url(text: string): Uint8Array {
  const padded = text.padEnd(Math.ceil(text.length / 4) * 4, '=');
  if (!/^[\w+/-]*={0,2}$/.test(padded)) throw new Error('Invalid base64url text');
  const decoded = Buffer.from(padded.replaceAll('-', '+').replaceAll('_', '/'), 'base64');
  const bytes = Uint8Array.from(decoded);
  decoded.fill(0); // it may be a private key
  return bytes;
}

export const encodeBase64Url = (bytes: Uint8Array): string =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length)
    .toString('base64')
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');
