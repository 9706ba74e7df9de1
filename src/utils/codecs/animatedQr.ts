import { UR, URDecoder, UREncoder } from '@ngraveio/bc-ur';
import { Buffer } from 'buffer';

import { errorMessage } from '@/utils/errors/errorMessage';

/** In bytes. A code of 81 × 81 modules holds this much: phones have trouble to read finer ones off a screen. */
export const LONGEST_STILL = 586;
/** What one of several codes of that size carries of the text, beside its place in the sequence. */
const FRAGMENT = 396;
const FRAMES_PER_SECOND = 4;
/** A frame says itself how many others there are, and memory is set aside for all of them. */
const MOST_FRAMES = 1000;

export interface AnimatedQREncoding {
  /** The content of each code. */
  frames: string[];
  frameCount: number;
  fps: number;
  isAnimated: boolean;
  /** In bytes. */
  originalSize: number;
}

/** Collects the frames of one sequence. */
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

/** Carries a text of any length from one phone to another: as one code, or as many that follow each other. */
export const AnimatedQRService = {
  encode(text: string): AnimatedQREncoding {
    const bytes = Buffer.from(text, 'utf8');
    if (bytes.length === 0) throw new Error('There is nothing to show');
    // A text that looks like a frame would not be read as the text that it is
    const isStill = bytes.length <= LONGEST_STILL && !this.isURFrame(text);
    const frames = isStill ? [text] : encodeFrames(bytes);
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

  /** Frames may come in any order, more than once, and mixed with what is no frame. */
  processFrame(decoder: AnimatedQRDecoder, frame: string): AnimatedQRDecodeProgress {
    try {
      if ((this.getSequenceInfo(frame)?.total ?? 0) > MOST_FRAMES)
        throw new Error('This code is too long');
      if (!decoder.reader.receivePart(frame) && !decoder.reader.isComplete()) {
        // The other phone shows something else by now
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

/** In capitals, which take less room in a code. */
const encodeFrames = (bytes: Buffer): string[] =>
  new UREncoder(UR.fromBuffer(bytes), FRAGMENT).encodeWhole().map((frame) => frame.toUpperCase());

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
