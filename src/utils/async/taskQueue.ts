/**
 * Returns a function that runs tasks one after another, in the order of the calls. A failed task does not stop the
 * next.
 */
export function taskQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(task: () => Promise<T>): Promise<T> => {
    const result = last.then(task);
    last = result.catch(() => undefined);
    return result;
  };
}
