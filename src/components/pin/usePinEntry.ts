import { useRef, useState } from 'react';
import { PIN_LENGTH } from '../../services/secure/pin';

/**
 * The digits of a keypad. The sixth one completes the PIN; more are ignored until it is cleared.
 * The digits stand in a ref, as two fast ones may come between two drawings.
 */
export function usePinEntry(onComplete: (pin: string, clear: () => void) => void) {
  const pin = useRef('');
  const [length, setLength] = useState(0);

  const change = (next: string) => {
    pin.current = next;
    setLength(next.length);
  };

  const clear = () => change('');

  return {
    length,
    enterDigit(digit: string) {
      if (pin.current.length === PIN_LENGTH) return;
      change(pin.current + digit);
      if (pin.current.length === PIN_LENGTH) onComplete(pin.current, clear);
    },
    eraseDigit: () => change(pin.current.slice(0, -1)),
    clear,
  };
}
