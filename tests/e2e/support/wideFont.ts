import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { inflateSync } from 'node:zlib';

const source = resolve('node_modules/@fontsource/dejavu-sans/files');
const folder = resolve('node_modules/.cache/wide-font');

/**
 * Creates a font configuration with only one wide font, so that texts have the same size on every machine. Browsers on
 * Linux read it from `FONTCONFIG_FILE`.
 */
export function wideFont(): string {
  const configuration = join(folder, 'fonts.conf');
  if (existsSync(configuration)) return configuration;
  mkdirSync(folder, { recursive: true });
  for (const name of readdirSync(source).filter((file) => file.endsWith('.woff'))) {
    const font = unpackWoff(readFileSync(join(source, name)));
    writeFileSync(join(folder, name.replace('.woff', '.ttf')), font);
  }
  // Without this setting the width of letters is rounded to whole pixels
  const hint = '<edit name="hintstyle" mode="assign"><const>hintslight</const></edit>';
  writeFileSync(
    configuration,
    `<fontconfig>
      <match target="pattern">${hint}</match>
      <dir>${folder}</dir>
      <cachedir>${folder}</cachedir>
    </fontconfig>`,
  );
  return configuration;
}

/** Converts a WOFF file to TrueType, as browsers don't load WOFF fonts from the system. */
function unpackWoff(woff: Buffer): Buffer {
  const count = woff.readUInt16BE(12);
  const head = Buffer.alloc(12 + 16 * count);
  woff.copy(head, 0, 4, 8); // the font type
  head.writeUInt16BE(count, 4);
  const power = Math.floor(Math.log2(count));
  head.writeUInt16BE(16 * 2 ** power, 6);
  head.writeUInt16BE(power, 8);
  head.writeUInt16BE(16 * (count - 2 ** power), 10);

  const parts = [head];
  let end = head.length;
  for (let i = 0; i < count; i++) {
    const entry = 44 + 20 * i;
    const [start, packed, length] = [4, 8, 12].map((at) => woff.readUInt32BE(entry + at));
    const data = woff.subarray(start, start! + packed!);
    const table = Buffer.alloc(4 * Math.ceil(length! / 4)); // tables are aligned to four bytes
    (packed! < length! ? inflateSync(data) : data).copy(table);
    woff.copy(head, 12 + 16 * i, entry, entry + 4); // its name
    woff.copy(head, 16 + 16 * i, entry + 16, entry + 20); // its checksum
    head.writeUInt32BE(end, 20 + 16 * i);
    head.writeUInt32BE(length!, 24 + 16 * i);
    parts.push(table);
    end += table.length;
  }
  return Buffer.concat(parts);
}
