/*
 * Splits a request body of back-to-back msgpack transactions into decoded ones. msgpackLength()
 * walks over the tags of one value without decoding it, so that decodeGroup() can cut the body
 * there, decode the slice and move on to the next. Errors of either step become a Refusal.
 */
import { decodeMsgpack, encodeMsgpack, SignedTransaction } from 'algosdk';
import { Refusal } from './errors.ts';

/** Returns the length of the msgpack value at the offset, including nested values. */
export function msgpackLength(bytes: Uint8Array, offset = 0): number {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  let position = offset;
  // Counts the values still to be read, to which a container adds its children. For 82 a1 61 01 a1
  // 62 02, the map tag adds four, so five values are read and the length is 7.
  for (let remaining = 1; remaining > 0; remaining--) {
    const tag = view.getUint8(position++);
    const size = (width: 1 | 2 | 4) => {
      const read = { 1: view.getUint8, 2: view.getUint16, 4: view.getUint32 }[width];
      const value = read.call(view, position, false);
      position += width;
      return value;
    };
    const skip = (width: 1 | 2 | 4) => {
      // The length must be read in its own statement: `position += size(width)` would take the old
      // position before size() moves it.
      const length = size(width);
      position += length;
    };
    if (tag < 0x80 || tag >= 0xe0 || tag === 0xc0 || tag === 0xc2 || tag === 0xc3) continue;
    if (tag < 0x90) remaining += 2 * (tag & 0x0f);
    else if (tag < 0xa0) remaining += tag & 0x0f;
    else if (tag < 0xc0) position += tag & 0x1f;
    else if (tag >= 0xc4 && tag <= 0xc6) skip([1, 2, 4][tag - 0xc4] as 1);
    else if (tag >= 0xcc && tag <= 0xcf) position += 2 ** (tag - 0xcc);
    else if (tag >= 0xd0 && tag <= 0xd3) position += 2 ** (tag - 0xd0);
    else if (tag >= 0xd9 && tag <= 0xdb) skip([1, 2, 4][tag - 0xd9] as 1);
    else if (tag === 0xdc || tag === 0xdd) remaining += size(tag === 0xdc ? 2 : 4);
    else if (tag === 0xde || tag === 0xdf) remaining += 2 * size(tag === 0xde ? 2 : 4);
    else throw new RangeError(`unexpected msgpack type ${tag.toString(16)}`);
  }
  return position - offset;
}

/** Decodes the concatenated signed transactions of a request. Each must have the canonical encoding. */
export function decodeGroup(body: Uint8Array): SignedTransaction[] {
  const group: SignedTransaction[] = [];
  for (let offset = 0; offset < body.length;) {
    let bytes: Uint8Array;
    let signed: SignedTransaction;
    try {
      bytes = body.subarray(offset, offset + msgpackLength(body, offset));
      signed = decodeMsgpack(bytes, SignedTransaction);
    } catch (error) {
      throw new Refusal(`msgpack decode error: ${(error as Error).message}`, { cause: error });
    }
    // Encoding again shows differences that decoding hides, such as a number stored wider than it
    // needs to be.
    if (!Buffer.from(encodeMsgpack(signed)).equals(bytes))
      throw new Refusal('msgpack decode error: the encoding is not canonical');
    group.push(signed);
    offset += bytes.length;
  }
  if (group.length === 0) throw new Refusal('empty txgroup');
  return group;
}
