import { create } from 'qrcode';

import { AnimatedQRService as qr } from './animatedQr';

const textOf = (length: number) =>
  Array.from({ length }, (_, i) => String.fromCharCode(33 + ((i * 31) % 90))).join('');
const longText = `${textOf(5000)} é 😀`;

/** Stops when the text is complete, as the scanner does. */
function read(frames: string[], decoder = qr.createDecoder()) {
  let last = qr.processFrame(decoder, frames[0]!);
  for (const frame of frames.slice(1)) if (!last.isComplete) last = qr.processFrame(decoder, frame);
  return last;
}

test.each([
  ['one letter', 'a', 1],
  ['the longest text for one code', textOf(586), 1],
  ['one letter more than that', textOf(587), 2],
  ['a text that looks like a frame', 'ur:bytes/1-2/abc', 1],
  ['a byte order mark in a long text', `\uFEFF${textOf(600)}`, 2],
  ['a long text', longText, 13],
])('%s arrives unchanged', (_, text, count) => {
  const { frames, frameCount, isAnimated } = qr.encode(text);
  expect([frames.length, frameCount, isAnimated]).toEqual([count, count, count > 1]);
  const [frame] = frames as [string];
  if (count > 1) expect(read(frames)).toMatchObject({ isSuccess: true, progress: 100, data: text });
  else expect(qr.isURFrame(frame) ? qr.decodeSinglePartUR(frame) : frame).toBe(text);
});

test('no animated frame is denser than the largest static code', () => {
  const modulesOf = (text: string) => create(text, { errorCorrectionLevel: 'L' }).modules.size;
  const densest = modulesOf(textOf(586));
  expect(densest).toBe(81);
  for (const frame of qr.encode(textOf(70_000)).frames)
    expect(modulesOf(frame)).toBeLessThanOrEqual(densest);
});

test('frames may be missed, repeated and shuffled', () => {
  const { frames } = qr.encode(longText);
  const firstRound = frames.filter((_, i) => i % 3 !== 0).reverse();
  const decoder = qr.createDecoder();
  const half = read([...firstRound, ...firstRound], decoder);
  expect(half).toMatchObject({ isComplete: false, receivedCount: 8, expectedCount: 13 });
  expect(Math.round(half.progress)).toBe(62);
  expect(read(frames, decoder).data).toBe(longText);
});

test('a new text replaces one that was not complete', () => {
  const other = qr.encode(textOf(3000)).frames;
  expect(read([...other.slice(0, 5), ...qr.encode(longText).frames]).data).toBe(longText);
});

test('damaged and foreign frames are ignored', () => {
  const { frames } = qr.encode(longText);
  const decoder = qr.createDecoder();
  qr.processFrame(decoder, frames[0]!);
  for (const frame of [
    'UR:BYTES/1-4294967295/LPADAX',
    frames[1]!.replace('/2-13/', '/2-4000000000/'),
    frames[1]!.slice(0, -2),
    'ur:bytes/2-13/',
  ]) {
    expect(qr.processFrame(decoder, frame)).toMatchObject({ isComplete: false, receivedCount: 1 });
  }
  expect(read(frames, decoder).data).toBe(longText);
});
