import { UR, URDecoder, UREncoder } from '@ngraveio/bc-ur';
import { Buffer } from 'buffer';

import { errorMessage } from '@/utils/errors/errorMessage';

/** The capacity of a code of 81 × 81 modules. Phones have trouble reading denser codes from a screen. */
export const MAX_STATIC_BYTES = 586;
/** The payload of one frame of an animated code of the same size, which also holds a header. */
const FRAGMENT_BYTES = 396;
const FRAMES_PER_SECOND = 4;
/** The decoder allocates memory for as many frames as the first one announces, so that number must be limited. */
const MAX_FRAMES = 1000;

export interface AnimatedQREncoding {
  frames: string[];
  frameCount: number;
  fps: number;
  isAnimated: boolean;
  /** In bytes. */
  originalSize: number;
}

export interface AnimatedQRDecoder {
  reader: URDecoder;
}

export interface AnimatedQRDecodeProgress {
  isComplete: boolean;
  isSuccess: boolean;
  /** In percent. */
  progress: number;
  receivedCount: number;
  expectedCount: number;
  data?: string;
  error?: string;
}

/** Transfers a text of any length between two phones, as one QR code or as an animated sequence of codes. */
export const AnimatedQRService = {
  encode(text: string): AnimatedQREncoding {
    const bytes = Buffer.from(text, 'utf8');
    if (bytes.length === 0) throw new Error('There is nothing to show');
    // A text that looks like a frame must be wrapped in one, or the other phone would decode it
    const isStatic = bytes.length <= MAX_STATIC_BYTES && !this.isURFrame(text);
    const frames = isStatic ? [text] : encodeFrames(bytes);
    return {
      frames,
      frameCount: frames.length,
      fps: FRAMES_PER_SECOND,
      isAnimated: frames.length > 1,
      originalSize: bytes.length,
    };
  },

  createDecoder: (): AnimatedQRDecoder => ({ reader: new URDecoder() }),

  isURFrame: (text: string) => /^ur:/i.test(text),

  isMultipartURFrame: (text: string) => AnimatedQRService.getSequenceInfo(text) !== undefined,

  getSequenceInfo(frame: string): { current: number; total: number } | undefined {
    const [, current, total] = /^ur:[^/]+\/(\d+)-(\d+)\//i.exec(frame) ?? [];
    return total ? { current: Number(current), total: Number(total) } : undefined;
  },

  /** Frames may come in any order and more than once. Other codes in between are ignored. */
  processFrame(decoder: AnimatedQRDecoder, frame: string): AnimatedQRDecodeProgress {
    try {
      if ((this.getSequenceInfo(frame)?.total ?? 0) > MAX_FRAMES)
        throw new Error('This code is too long');
      if (!decoder.reader.receivePart(frame) && !decoder.reader.isComplete()) {
        // The frame belongs to another text, which the other phone shows by now
        decoder.reader = new URDecoder();
        decoder.reader.receivePart(frame);
      }
    } catch (error) {
      return { ...progressOf(decoder.reader), error: errorMessage(error) };
    }
    return progressOf(decoder.reader);
  },

  decodeSinglePartUR: (frame: string): string => textOf(URDecoder.decode(frame)),
};

/** In upper case, which QR codes store in fewer bits. */
const encodeFrames = (bytes: Buffer): string[] =>
  new UREncoder(UR.fromBuffer(bytes), FRAGMENT_BYTES)
    .encodeWhole()
    .map((frame) => frame.toUpperCase());

function progressOf(reader: URDecoder): AnimatedQRDecodeProgress {
  const progress = {
    isComplete: false,
    isSuccess: false,
    progress: reader.getProgress() * 100,
    receivedCount: reader.receivedPartIndexes().length,
    expectedCount: reader.expectedPartCount(),
  };
  if (reader.isError()) return { ...progress, isComplete: true, error: reader.resultError() };
  if (!reader.isComplete()) return progress;
  try {
    const data = textOf(reader.resultUR());
    return { ...progress, isComplete: true, isSuccess: true, data };
  } catch (error) {
    return { ...progress, isComplete: true, error: errorMessage(error) };
  }
}

const textOf = (ur: UR): string => ur.decodeCBOR().toString('utf8');
