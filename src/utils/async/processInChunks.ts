const TURN_MS = 8;

/** One for all work: many short pieces in a row block the screen as well as a long one. */
let turnEnd: number | undefined;
const endTurn = () => (turnEnd = undefined);

function isTurnOver(): boolean {
  if (turnEnd === undefined) {
    turnEnd = performance.now() + TURN_MS;
    setTimeout(endTurn);
  }
  return performance.now() > turnEnd;
}

/** Lets touches and drawing pass between two pieces of work. */
export async function yieldToEventLoop(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve));
  endTurn();
}

/** Works through a long list in turns of a few milliseconds, so that touches and drawing don't wait for its end. */
export async function processInChunks<T, Result>(
  items: readonly T[],
  work: (item: T, place: number) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  for (const item of items) {
    if (isTurnOver()) await yieldToEventLoop();
    results.push(work(item, results.length));
  }
  return results;
}
