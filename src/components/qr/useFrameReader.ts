import { useCallback, useRef, useState } from 'react';

import { type AnimatedQRDecodeProgress, AnimatedQRService } from '@/utils/codecs/animatedQr';
import { errorMessage } from '@/utils/errors/errorMessage';
import { useStableCallback } from '@/components/hooks/useStableCallback';

export interface FrameReaderProps {
  /** Called with the complete text. Scanning then stops until the next reset, or until `resumeScanning` is called. */
  onScan: (text: string, resumeScanning: () => void) => void;
  onError?: (message: string) => void;
  onProgress?: (progress: AnimatedQRDecodeProgress) => void;
}

/** The camera reports the same code many times a second. */
const MIN_INTERVAL_MS = 100;

const initialState = () => ({
  decoder: AnimatedQRService.createDecoder(),
  lastText: '',
  isDone: false,
});

/** Assembles a text from the QR codes that the camera reads. */
export function useFrameReader(props: FrameReaderProps) {
  const state = useRef(initialState());
  const lastTime = useRef(-Infinity);
  /** Only set for a text in several codes, after the first one was read. */
  const [progress, setProgress] = useState<AnimatedQRDecodeProgress>();

  const reset = useCallback(() => {
    state.current = initialState();
    setProgress(undefined);
  }, []);

  /** Remembers the last text, so that it isn't reported again immediately. */
  const resumeScanning = () => {
    state.current = { ...initialState(), lastText: state.current.lastText };
    setProgress(undefined);
  };

  const reportText = (text: string) => {
    state.current.isDone = true;
    props.onScan(text, resumeScanning);
  };

  const read = useStableCallback((text: string) => {
    const now = performance.now(); // monotonic: the system clock may be set back
    if (now - lastTime.current < MIN_INTERVAL_MS) return;
    lastTime.current = now;
    const { isDone, lastText, decoder } = state.current;
    if (isDone || text === lastText) return;
    state.current.lastText = text;

    if (!AnimatedQRService.isURFrame(text)) {
      reportText(text);
    } else if (AnimatedQRService.isMultipartURFrame(text)) {
      const next = AnimatedQRService.processFrame(decoder, text);
      logFrame(text, next);
      setProgress(next);
      props.onProgress?.(next);
      if (next.data !== undefined) reportText(next.data);
      else if (next.isComplete) {
        state.current.isDone = true;
        props.onError?.(next.error!);
      }
    } else {
      let decoded: string;
      try {
        decoded = AnimatedQRService.decodeSinglePartUR(text);
      } catch (error) {
        console.error('[AnimatedQRScanner] Single-part UR decode error:', error);
        props.onError?.(errorMessage(error));
        return;
      }
      reportText(decoded);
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
