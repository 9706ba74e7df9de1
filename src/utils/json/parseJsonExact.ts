import { withBigInts } from './bigintJson';

/** `JSON.parse` rounds integers beyond 2^53. Only a text that may contain one needs the slower way. */
const HAS_LONG_NUMBER = /(?:^|[[:,\s])-?\d{16}/;
/**
 * Includes a text whose end is missing, as in a response that was cut off: the search would go on at its next quotation
 * mark, and a stranger's text may contain thousands.
 */
const TEXT_OR_LONG_NUMBER = /"[^"\\]*(?:\\.[^"\\]*)*(?:"|\\?$)|-?\d[\d.eE+-]{15,}/gs;

/** Parses JSON; an integer too large for a `number` becomes a `bigint`, everything else is as usual. */
export function parseJsonExact(json: string): unknown {
  if (!HAS_LONG_NUMBER.test(json)) return JSON.parse(json);
  // Random, as parts of a response may come from an attacker, who could otherwise insert the marker
  const marker = `bigint ${Math.random()}`;
  const marked = json.replace(TEXT_OR_LONG_NUMBER, (token) =>
    isLargeInteger(token) ? `{"${marker}":"${token}"}` : token,
  );
  return withBigInts(JSON.parse(marked), marker);
}

const isLargeInteger = (token: string): boolean =>
  /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token));
