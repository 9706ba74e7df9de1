import { startWorker } from './startWorker';

const WORKER_SCRIPT = `new Intl.NumberFormat(undefined, { style: 'currency', currency: 'USD' }).format(1);
new Intl.Collator().compare('a', 'b');
close();`;

/**
 * The first formatter makes a browser load its locale data, which blocks the page for several frames. All threads
 * share that data, so a worker loads it instead.
 */
export function prepareFormatters(): void {
  startWorker(WORKER_SCRIPT);
}
