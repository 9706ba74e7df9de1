import { Buffer } from 'buffer';

/** The values of each name, in their order. */
export type Query = ReadonlyMap<string, readonly string[]>;

/** The text before the first "?", and the form-encoded pairs between it and the next one. */
export function splitQuery(text: string): { path: string; query: Query } {
  const [path = '', pairs = ''] = text.split('?', 2);
  const query = new Map<string, string[]>();
  for (const pair of pairs.split('&')) {
    if (!pair) continue;
    const cut = pair.includes('=') ? pair.indexOf('=') : pair.length;
    const name = decodeFormText(pair.slice(0, cut));
    const values = query.get(name) ?? [];
    values.push(decodeFormText(pair.slice(cut + 1)));
    query.set(name, values);
  }
  return { path, query };
}

/** As a browser does it, and never failing: a phone's URLSearchParams throws on a broken escape. */
const decodeFormText = (text: string): string =>
  text
    .replaceAll('+', ' ')
    .replace(/(?:%[0-9a-f]{2})+/gi, (run) =>
      Buffer.from(run.replaceAll('%', ''), 'hex').toString(),
    );

/** For values that some writers encode twice. One that isn't encoded again, like "100%", stays. */
export function decodeOnceMore(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
