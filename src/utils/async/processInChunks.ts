const CHUNK_MS = 8;

/** All callers share one chunk: many short lists in a row block the screen just as a long one does. */
let chunkEnd: number | undefined;
const endChunk = () => (chunkEnd = undefined);

function isChunkOver(): boolean {
  if (chunkEnd === undefined) {
    chunkEnd = performance.now() + CHUNK_MS;
    setTimeout(endChunk);
  }
  return performance.now() > chunkEnd;
}

/** Lets the app handle touches and draw frames before the work goes on. */
export async function yieldToEventLoop(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve));
  endChunk();
}

/** Maps a long list in chunks of a few milliseconds, so that the app stays responsive meanwhile. */
export async function processInChunks<T, Result>(
  items: readonly T[],
  work: (item: T, index: number) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  for (const item of items) {
    if (isChunkOver()) await yieldToEventLoop();
    results.push(work(item, results.length));
  }
  return results;
}
