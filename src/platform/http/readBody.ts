import { AnswerTooLong } from './readUpTo';

/** The whole of an answer. Of an endless one phones keep a little more than this (`patches/expo`). */
export async function readBody(response: Response, most: number): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(await response.arrayBuffer());
  if (bytes.length > most) throw new AnswerTooLong();
  return bytes;
}
