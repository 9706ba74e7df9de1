const FIRST_DELAY = 5_000;
const MAX_DELAY = 300_000;

/**
 * Calls `attempt` until it resolves to true. The delays grow, as many phones retry at the same time after an outage.
 * Returns a function that cancels the retries.
 */
export function retryWithBackoff(attempt: () => Promise<boolean>): () => void {
  let isActive = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const run = async (delay: number) => {
    if ((await attempt()) || !isActive) return;
    timer = setTimeout(() => void run(Math.min(2 * delay, MAX_DELAY)), delay);
  };
  void run(FIRST_DELAY);
  return () => {
    isActive = false;
    clearTimeout(timer);
  };
}
