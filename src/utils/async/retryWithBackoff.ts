const FIRST_PAUSE = 5_000;
const LONGEST_PAUSE = 300_000;

/**
 * Asks now and, until the answer is whole, again after pauses that grow: many phones ask at once when a service is
 * back. Gives what ends that.
 */
export function retryWithBackoff(ask: () => Promise<boolean>): () => void {
  let isWanted = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const run = async (pause: number) => {
    if ((await ask()) || !isWanted) return;
    timer = setTimeout(() => void run(Math.min(2 * pause, LONGEST_PAUSE)), pause);
  };
  void run(FIRST_PAUSE);
  return () => {
    isWanted = false;
    clearTimeout(timer);
  };
}
