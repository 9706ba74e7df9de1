import { useEffect } from 'react';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { EventHub } from '@/utils/EventHub';

/** Whoever waits for the end waits a little longer: one dialog often follows another. */
const PAUSE = 500;

const events = new EventHub<{ change: undefined }>('Undisturbed work');
const ending = new RestartableTimer();
let count = 0;

/**
 * While it is on, the person is in the middle of something, such as a PIN or 25 words to write down: whatever
 * comes from outside, and would open a screen, waits.
 */
export function useUndisturbed(isOn: boolean): void {
  useEffect(() => {
    if (!isOn) return;
    count += 1;
    ending.stop();
    events.emit('change', undefined);
    return () => {
      count -= 1;
      if (count === 0) ending.start(() => events.emit('change', undefined), PAUSE);
    };
  }, [isOn]);
}

export const isUndisturbed = (): boolean => count > 0;

/** Gives what ends it. */
export const onUndisturbedChange = (listener: () => void): (() => void) =>
  events.on('change', listener);
