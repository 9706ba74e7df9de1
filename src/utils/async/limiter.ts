/** Runs at most `limit` tasks at a time; the others wait and start in the order of the calls. */
export function createLimiter(limit: number): <T>(task: () => Promise<T>) => Promise<T> {
  const waiting: (() => void)[] = [];
  let running = 0;
  return async (task) => {
    if (running < limit) running++;
    else await new Promise<void>((resume) => waiting.push(resume)); // the task that ends hands its slot over, so `running` stays the same
    try {
      return await task();
    } finally {
      const next = waiting.shift();
      if (next) next();
      else running--;
    }
  };
}
