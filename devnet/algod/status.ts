/*
 * Answers the health, version and status requests of a node from the chain's live state. Status is
 * computed anew per request, and the waiting route shares that computation with the plain one.
 */
import type { Chain } from '../chain/Chain.ts';
import type { Routes } from '../http/routes.ts';

export const PROTOCOL = 'https://github.com/algorandfoundation/specs/tree/devnet';

export function statusRoutes(chain: Chain): Routes {
  const { genesisHash, genesisId } = chain.network;
  // The factor 1e9 turns seconds into the nanoseconds that algod reports: 3 seconds since the last
  // round give 3000000000.
  const status = () => ({
    'catchup-time': 0,
    'last-round': chain.lastRound,
    'last-version': PROTOCOL,
    'next-version': PROTOCOL,
    'next-version-round': chain.lastRound + 1,
    'next-version-supported': true,
    'stopped-at-unsupported-round': false,
    'time-since-last-round': (chain.clock() - chain.lastRoundTime) * 1e9,
  });
  return {
    'GET /health': () => null,
    'GET /ready': () => null,
    'GET /versions': () => ({
      build: {
        branch: 'devnet',
        build_number: 0,
        channel: 'devnet',
        commit_hash: '',
        major: 4,
        minor: 0,
      },
      genesis_hash_b64: genesisHash,
      genesis_id: genesisId,
      versions: ['v2'],
    }),
    'GET /v2/status': status,
    async 'GET /v2/status/wait-for-block-after/:round'({ params }) {
      // Status is read after the wait, so it reports the round reached by then.
      await chain.waitForRoundAfter(Number(params.round));
      return status();
    },
  };
}
