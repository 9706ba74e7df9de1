import { journal } from '@/services/transactions/send/journal';
import { onAccountGone } from './farewells';

/** What an account has sent, and to whom, goes with it. */
export const watchDeletions = () =>
  onAccountGone(({ address }, departure) =>
    departure === 'deleted' ? journal.forgetAccount(address) : undefined,
  );
