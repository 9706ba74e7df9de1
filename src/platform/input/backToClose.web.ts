import { useEffect, useEffectEvent } from 'react';

/** While active, Escape closes what lies on top. Dialogs above it take the key first. */
export function useBackToClose(isActive: boolean, onClose: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape' && !document.querySelector('dialog[open]')) onClose();
  });

  useEffect(() => {
    if (!isActive) return;
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    // On the key's way down: a text field lets none come back up
    document.addEventListener('keydown', listener, true);
    return () => document.removeEventListener('keydown', listener, true);
  }, [isActive]);
}
