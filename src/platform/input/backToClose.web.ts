import { useEffect, useEffectEvent } from 'react';

/** While active, Escape calls `onClose`, unless a dialog is open, which handles the key itself. */
export function useBackToClose(isActive: boolean, onClose: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !document.querySelector('dialog[open]')) onClose();
  });

  useEffect(() => {
    if (!isActive) return;
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    // In the capture phase, as text fields stop the propagation of keys
    document.addEventListener('keydown', listener, true);
    return () => document.removeEventListener('keydown', listener, true);
  }, [isActive]);
}
