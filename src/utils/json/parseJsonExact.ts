import { withBigInts } from './bigintJson';

/** Amounts of 64 and more bits exceed what JSON.parse can hold; only then the slower way is taken. */
const HOLDS_LONG_NUMBER = /(?:^|[[:,\s])-?\d{16}/;
const TEXT_OR_LONG_NUMBER = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d[\d.eE+-]{15,}/g;

/** Parses JSON; an integer too large for a `number` becomes a `bigint`, everything else is as usual. */
export function parseJsonExact(json: string): unknown {
  if (!HOLDS_LONG_NUMBER.test(json)) return JSON.parse(json);
  // Strangers write parts of these answers, and must not be able to write the mark
  const mark = `bigint ${Math.random()}`;
  const marked = json.replace(TEXT_OR_LONG_NUMBER, (token) =>
    isLargeInteger(token) ? `{"${mark}":"${token}"}` : token,
  );
  return withBigInts(JSON.parse(marked), mark);
}

const isLargeInteger = (token: string): boolean =>
  /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token));
