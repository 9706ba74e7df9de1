import { withTimeLimit } from '@/utils/async/withTimeLimit';

type Farewell = () => Promise<void>;

const TIME_LIMIT = 5_000;
const farewells = new Set<Farewell>();

/**
 * Registers what has to be told to others before the wallet's data is gone, such as a push service that
 * would go on reporting its payments. It may fail or take too long: the reset goes on.
 */
export function beforeWalletReset(farewell: Farewell): () => void {
  farewells.add(farewell);
  return () => farewells.delete(farewell);
}

export async function sayFarewell(): Promise<void> {
  const all = Promise.allSettled([...farewells].map(async (farewell) => farewell()));
  await withTimeLimit(all, TIME_LIMIT);
}
