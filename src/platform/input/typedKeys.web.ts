import { type RefObject, useEffect, useEffectEvent } from 'react';

/**
 * Calls `onKey` for every key press while no dialog covers the area, wherever the focus is. `onKey` returns whether it
 * has handled the key.
 */
export function useTypedKeys(area: RefObject<unknown>, onKey: (key: string) => boolean): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.metaKey || event.altKey || event.repeat) return;
    if (event.target instanceof HTMLInputElement || !isReachable(area.current)) return;
    if (onKey(event.key)) event.preventDefault();
  });

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    document.addEventListener('keydown', listener);
    return () => document.removeEventListener('keydown', listener);
  }, []);
}

/** A modal dialog blocks everything outside of it. */
function isReachable(area: unknown): boolean {
  const dialogs = document.querySelectorAll('dialog:modal');
  const focused = document.activeElement?.closest('dialog:modal');
  const top = focused ?? dialogs[dialogs.length - 1];
  return !top || top.contains(area as HTMLElement | null);
}
