import { ResponseTooLarge } from './readBodyUpTo';

/** Downloads the whole response, however long it is. `patches/expo` only limits the memory that it takes. */
export async function readBody(
  response: Response,
  maxBytes: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(await response.arrayBuffer());
  if (bytes.length > maxBytes) throw new ResponseTooLarge();
  return bytes;
}
