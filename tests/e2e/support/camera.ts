/*
 * Turns QR codes on a page into text and text back into pictures that a camera can film. Reading
 * takes a screenshot of the code and decodes it, and fails if none is found. Writing draws each
 * text in black and white and joins the pictures into one uncompressed video file.
 */
import type { Locator } from '@playwright/test';
import { readFile, writeFile } from 'node:fs/promises';
import { create } from 'qrcode';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const width = 640;
const height = 480;
const picturesPerSecond = 10;
const white = 235;
const black = 16;

export async function readCode(code: Locator): Promise<string> {
  // The decoder's bytes are read from the installed package, so the module needn't locate or
  // download them itself.
  const wasm = await readFile(require.resolve('zxing-wasm/reader/zxing_reader.wasm'));
  prepareZXingModule({ overrides: { wasmBinary: wasm.buffer as ArrayBuffer } });
  const [found] = await readBarcodes(await code.screenshot());
  if (!found) throw new Error('There is no code to be read');
  return found.text;
}

/**
 * Writes the video that Chromium's fake camera plays in a loop. It shows each code for a moment, and nothing for an
 * empty text.
 */
export async function writeCameraVideo(
  file: string,
  codes: string[],
  picturesPerCode = 4,
): Promise<void> {
  const pictures = codes.flatMap((code) => {
    const picture = Buffer.concat([Buffer.from('FRAME\n'), drawCode(code)]);
    return Array.from({ length: picturesPerCode }, () => picture);
  });
  // At 10 pictures per second, the default of 4 pictures shows each code for 0.4 seconds.
  const header = `YUV4MPEG2 W${width} H${height} F${picturesPerSecond}:1 Ip A1:1 C420jpeg\n`;
  await writeFile(file, Buffer.concat([Buffer.from(header), ...pictures]));
}

function drawCode(text: string): Buffer {
  const { size, data } = text
    ? create(text, { errorCorrectionLevel: 'L' }).modules
    : { size: 0, data: [] };
  // The 8 extra modules leave a white margin of at least 4 on each side. For a code of 21 modules
  // the scale is floor(480 / 29) = 16, so it is 336 pixels wide and starts at left 152, top 72. An
  // empty text has size 0: nothing is drawn and the picture stays white.
  const scale = Math.floor(height / (size + 8));
  const [left, top] = [width, height].map((side) => (side - scale * size) >> 1) as [number, number];
  // YUV 4:2:0: the brightness, followed by two colour planes with half the resolution
  const picture = Buffer.alloc(width * height * 1.5, 128).fill(white, 0, width * height);
  for (let y = 0; y < size * scale; y++) {
    for (let x = 0; x < size * scale; x++) {
      const module = Math.floor(y / scale) * size + Math.floor(x / scale);
      if (data[module]) picture[(top + y) * width + left + x] = black;
    }
  }
  return picture;
}
