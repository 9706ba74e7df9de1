import { ResponseTooLarge } from './readBodyUpTo';

/** `patches/expo` stops the download of an endless response soon after this limit. */
export async function readBody(
  response: Response,
  maxBytes: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(await response.arrayBuffer());
  if (bytes.length > maxBytes) throw new ResponseTooLarge();
  return bytes;
}
