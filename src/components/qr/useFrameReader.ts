import { useCallback, useRef, useState } from 'react';

import { type AnimatedQRDecodeProgress, AnimatedQRService } from '@/utils/codecs/animatedQr';
import { errorMessage } from '@/utils/errors/errorMessage';
import { useStableCallback } from '@/components/hooks/useStableCallback';

export interface FrameReaderProps {
  /** The whole text. No other follows until the next reset, or until the given function is called. */
  onScan: (text: string, scanOn: () => void) => void;
  onError?: (message: string) => void;
  onProgress?: (progress: AnimatedQRDecodeProgress) => void;
}

/** A camera delivers the same code many times a second. */
const SHORTEST_PAUSE_MS = 100;

const start = () => ({ decoder: AnimatedQRService.createDecoder(), lastText: '', isDone: false });

/** Puts a text together from the codes that a camera reads. */
export function useFrameReader(props: FrameReaderProps) {
  const reading = useRef(start());
  const lastTime = useRef(-Infinity);
  /** Of a text that takes several codes, from its first one on. */
  const [progress, setProgress] = useState<AnimatedQRDecodeProgress>();

  const reset = useCallback(() => {
    reading.current = start();
    setProgress(undefined);
  }, []);

  /** The text just read stays known, so that it is not handed over again at once. */
  const scanOn = () => {
    reading.current = { ...start(), lastText: reading.current.lastText };
    setProgress(undefined);
  };

  const finish = (text: string) => {
    reading.current.isDone = true;
    props.onScan(text, scanOn);
  };

  const read = useStableCallback((text: string) => {
    const now = performance.now(); // the clock may be set back
    if (now - lastTime.current < SHORTEST_PAUSE_MS) return;
    lastTime.current = now;
    const { isDone, lastText, decoder } = reading.current;
    if (isDone || text === lastText) return;
    reading.current.lastText = text;

    if (!AnimatedQRService.isURFrame(text)) {
      finish(text);
    } else if (AnimatedQRService.isMultipartURFrame(text)) {
      const next = AnimatedQRService.processFrame(decoder, text);
      logFrame(text, next);
      setProgress(next);
      props.onProgress?.(next);
      if (next.data !== undefined) finish(next.data);
      else if (next.isComplete) {
        reading.current.isDone = true;
        props.onError?.(next.error!);
      }
    } else {
      let whole: string;
      try {
        whole = AnimatedQRService.decodeSinglePartUR(text);
      } catch (error) {
        console.error('[AnimatedQRScanner] Single-part UR decode error:', error);
        props.onError?.(errorMessage(error));
        return;
      }
      finish(whole);
    }
  });

  return { read, reset, progress };
}

function logFrame(frame: string, progress: AnimatedQRDecodeProgress): void {
  const { current, total } = AnimatedQRService.getSequenceInfo(frame)!;
  const { receivedCount, expectedCount, error } = progress;
  console.log(
    `[AnimatedQRScanner] Frame ${current}/${total} → ${Math.round(progress.progress)}% ` +
      `(${receivedCount}/${expectedCount} received)${error ? ` error: ${error}` : ''}`,
  );
}
