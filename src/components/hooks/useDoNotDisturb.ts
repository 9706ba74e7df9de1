import { useEffect } from 'react';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { EventHub } from '@/utils/EventHub';

/** The end is reported after this many ms, as one dialog often follows another. */
const END_DELAY = 500;

const events = new EventHub<{ change: undefined }>('Do not disturb');
const endTimer = new RestartableTimer();
let activeCount = 0;

/**
 * While it is on, links, notifications and requests of dApps open no screen. For screens where an interruption would do
 * harm, such as entering a PIN or writing down a recovery phrase.
 */
export function useDoNotDisturb(isOn: boolean): void {
  useEffect(() => {
    if (!isOn) return;
    activeCount += 1;
    endTimer.stop();
    events.emit('change', undefined);
    return () => {
      activeCount -= 1;
      if (activeCount === 0) endTimer.start(() => events.emit('change', undefined), END_DELAY);
    };
  }, [isOn]);
}

export const isDoNotDisturb = (): boolean => activeCount > 0;

/** Returns a function that removes the listener. */
export const onDoNotDisturbChange = (listener: () => void): (() => void) =>
  events.on('change', listener);
