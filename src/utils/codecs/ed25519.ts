import { ed25519 } from '@noble/curves/ed25519.js';

let hasPrecomputed = false;

/**
 * The curve with a smaller precomputed table than the library's default. The app signs rarely, and the default table
 * would make the first signature and the first verification take twice as long.
 */
export function getEd25519(): typeof ed25519 {
  if (!hasPrecomputed) ed25519.Point.BASE.precompute(4);
  hasPrecomputed = true;
  return ed25519;
}
