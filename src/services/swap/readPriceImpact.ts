import { asNumber } from '@/utils/json/untrustedJson';

/** Undefined if the provider gives none. It may be a text. */
export const readPriceImpact = (percent: unknown): number | undefined =>
  asNumber(Number(percent ?? NaN), -Infinity);
