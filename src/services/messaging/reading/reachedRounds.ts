import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { NetworkService } from '@/services/network/NetworkService';

/** The highest round that the chain is known to have. */
let reached = 0;

/**
 * The newest of these rounds that the chain has: a row of the back end can name any, and what counts as read
 * up to one that is still to come would hide all that is written until then.
 */
export async function newestReached(rounds: readonly number[]): Promise<number | undefined> {
  if (rounds.some((round) => round > reached)) {
    const algod = NetworkService.getInstance(MESSAGING_NETWORK).getAlgodClient();
    await algod
      .status()
      .do()
      .then(({ lastRound }) => (reached = Math.max(reached, Number(lastRound))))
      .catch((error) => console.warn('[Messaging] The node did not tell its round:', error));
  }
  const past = rounds.filter((round) => round <= reached);
  return past.length > 0 ? Math.max(...past) : undefined;
}
