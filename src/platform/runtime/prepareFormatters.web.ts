import { startWorker } from './startWorker';

const WORK = `new Intl.NumberFormat(undefined, { style: 'currency', currency: 'USD' }).format(1);
new Intl.Collator().compare('a', 'b');
close();`;

/**
 * For its first formatter a browser reads the tables of all languages, which stops the page for several frames.
 * Its threads share these tables, so another one can read them instead.
 */
export function prepareFormatters(): void {
  startWorker(WORK);
}
