import { useCallback, useEffect, useRef, useState } from 'react';

import { useVisibility } from './useVisibility';

/**
 * For what a page does after waiting for something, such as opening another page. The returned function runs it as soon as the
 * user sees the page, and never once the page has closed: whoever has gone on meanwhile would lose what they do there.
 */
export function useWhenVisible(): (act: () => void) => void {
  const { isVisible } = useVisibility();
  const waiting = useRef<(() => void)[]>([]);
  const [count, setCount] = useState(0);

  useEffect(() => {
    if (isVisible) for (const act of waiting.current.splice(0)) act();
  }, [isVisible, count]);

  return useCallback((act) => {
    waiting.current.push(act);
    setCount((before) => before + 1);
  }, []);
}
