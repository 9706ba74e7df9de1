import { crc32, deflateSync } from 'node:zlib';

export type Colour = readonly [red: number, green: number, blue: number];

/**
 * Returns the colour of a point, with x and y from 0 to 1. `inside` converts the distance to a shape's edge (positive
 * inside) into the covered part of the pixel, for smooth edges.
 */
export type Painter = (x: number, y: number, coverage: (depth: number) => number) => Colour;

export function png(size: number, colourAt: Painter): Buffer {
  const inside = (depth: number) => Math.max(0, Math.min(1, depth * size + 0.5));
  const rows = Buffer.alloc(size * (1 + 3 * size)); // every row begins with its filter type, which is 0
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++)
      rows.set(
        colourAt((x + 0.5) / size, (y + 0.5) / size, inside),
        y * (1 + 3 * size) + 1 + 3 * x,
      );

  const header = Buffer.alloc(13);
  header.writeUInt32BE(size, 0);
  header.writeUInt32BE(size, 4);
  header.set([8, 2], 8); // 8 bits a channel, red, green and blue
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  const frame = Buffer.alloc(4);
  frame.writeUInt32BE(data.length);
  const check = Buffer.alloc(4);
  check.writeUInt32BE(crc32(body));
  return Buffer.concat([frame, body, check]);
}
