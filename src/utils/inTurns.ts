const TURN_MS = 8;

/**
 * Works through a long list in turns of a few milliseconds, so that touches and drawing don't wait for its end.
 */
export async function inTurns<T>(items: readonly T[], work: (item: T) => void): Promise<void> {
  let end = performance.now() + TURN_MS;
  for (const item of items) {
    work(item);
    if (performance.now() < end) continue;
    await new Promise((resolve) => setTimeout(resolve));
    end = performance.now() + TURN_MS;
  }
}
