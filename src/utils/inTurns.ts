const TURN_MS = 8;

/**
 * Works through a long list in turns of a few milliseconds, so that touches and drawing don't wait for its end.
 */
export async function inTurns<T>(items: readonly T[], work: (item: T) => void): Promise<void> {
  let end = performance.now() + TURN_MS;
  for (const item of items) {
    work(item);
    if (performance.now() < end) continue;
    await nextTurn();
    end = performance.now() + TURN_MS;
  }
}

/** Lets touches and drawing pass between two pieces of work. */
export const nextTurn = () => new Promise((resolve) => setTimeout(resolve));
