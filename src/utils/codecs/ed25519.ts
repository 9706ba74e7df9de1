import { ed25519 } from '@noble/curves/ed25519.js';

let isTuned = false;

/**
 * The curve, for an app that makes few signatures in its life: with the library's own large table the
 * first key and the first verification take twice as long.
 */
export function curve(): typeof ed25519 {
  if (!isTuned) ed25519.Point.BASE.precompute(4);
  isTuned = true;
  return ed25519;
}
