import { useRef, useState } from 'react';
import { PIN_LENGTH } from '@/services/keyStore/pin/pin';

/**
 * The digits of a keypad. The sixth one completes the PIN, and nothing changes it while it is checked: each
 * PIN that is tried has to be counted. The digits stand in a ref, as two fast ones may come between two drawings.
 */
export function usePinEntry(onComplete: (pin: string, clear: () => void) => Promise<void>) {
  const pin = useRef('');
  const isChecking = useRef(false);
  const [length, setLength] = useState(0);

  const change = (next: string) => {
    pin.current = next;
    setLength(next.length);
  };

  const clear = () => change('');

  return {
    length,
    async enterDigit(digit: string) {
      if (isChecking.current || pin.current.length === PIN_LENGTH) return;
      change(pin.current + digit);
      if (pin.current.length < PIN_LENGTH) return;
      isChecking.current = true;
      await onComplete(pin.current, clear).finally(() => (isChecking.current = false));
    },
    eraseDigit() {
      if (!isChecking.current) change(pin.current.slice(0, -1));
    },
    clear,
  };
}
