import { Buffer } from 'buffer';

/** The values of each parameter, in their order. */
export type Query = ReadonlyMap<string, readonly string[]>;

/** Splits at the first "?" and decodes the parameters. Anything after a second "?" is ignored. */
export function splitQuery(text: string): { path: string; query: Query } {
  const [path = '', pairs = ''] = text.split('?', 2);
  const query = new Map<string, string[]>();
  for (const pair of pairs.split('&')) {
    if (!pair) continue;
    const separator = pair.includes('=') ? pair.indexOf('=') : pair.length;
    const name = decodeFormText(pair.slice(0, separator));
    const values = query.get(name) ?? [];
    values.push(decodeFormText(pair.slice(separator + 1)));
    query.set(name, values);
  }
  return { path, query };
}

/** Decodes like a browser. On phones, `URLSearchParams` throws on an invalid escape sequence. */
const decodeFormText = (text: string): string =>
  text
    .replaceAll('+', ' ')
    .replace(/(?:%[0-9a-f]{2})+/gi, (run) =>
      Buffer.from(run.replaceAll('%', ''), 'hex').toString(),
    );

/** For values that some apps encode twice. A value that is not encoded, such as "100%", stays the same. */
export function decodeAgain(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
