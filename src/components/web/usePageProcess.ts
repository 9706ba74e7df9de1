import { useState } from 'react';
import { useVisibility } from '@/components/hooks/useVisibility';

/**
 * Starts a web page again after its process has ended, as soon as the user can see it. The system ends the processes of
 * pages in the background when it needs memory, and sometimes reports this only when the app is open again. As the page
 * may also crash every time, it is started again only once until the user leaves it.
 */
export function usePageProcess() {
  const { isVisible } = useVisibility();
  const [{ id, hasEnded, wasRestarted }, setProcess] = useState({
    id: 0,
    hasEnded: false,
    wasRestarted: false,
  });
  const restart = () => setProcess({ id: id + 1, hasEnded: false, wasRestarted: true });
  if (isVisible && hasEnded && !wasRestarted) restart();
  if (!isVisible && wasRestarted) setProcess({ id, hasEnded, wasRestarted: false });
  return {
    id,
    state: !hasEnded ? 'running' : isVisible ? 'crashed' : 'ended',
    onEnd: () => setProcess((process) => ({ ...process, hasEnded: true })),
    restart,
  };
}
