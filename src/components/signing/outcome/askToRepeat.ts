import { showDialog } from '@/platform/dialogs/dialogs';
import { toSendRequest } from '@/services/transactions/requests';
import {
  type EarlierOutcome,
  progressOf,
  type SendOutcome,
} from '@/services/transactions/send/outcome';
import { lookUpEqual } from '@/services/transactions/send/sendOnce';
import type { SigningRequest } from '@/services/transactions/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** With a slow network the user doesn't wait longer: the question then comes after the authorisation. */
export const MAX_LOOKUP_MS = 3_000;

/**
 * Asks whether something that was sent earlier should be sent again. `done` says what it was, for example "sent 12.50 ZUN
 * to bob.zun".
 */
export const askToRepeat = (
  earlier: EarlierOutcome,
  done = 'made the same request',
  again = 'Send Again',
): Promise<boolean> =>
  new Promise((resolve) =>
    showDialog(`${again}?`, `You ${done} ${progressOf(earlier)}`, [
      { text: 'Cancel', style: 'cancel', onPress: () => resolve(false) },
      { text: again, onPress: () => resolve(true) },
    ]),
  );

/**
 * What has become of an equal request that was sent within the last day, or whose outcome was unknown. Undefined if there
 * is none, or if that can't be found out yet. Never rejects.
 */
export async function lookUpEarlierRequest(
  request: SigningRequest,
): Promise<SendOutcome | undefined> {
  const sending = toSendRequest(request);
  if (!sending) return undefined;
  const looking = lookUpEqual(sending, request.account.address);
  return withTimeLimit(looking, MAX_LOOKUP_MS).catch(() => undefined);
}

/** Returns the request to authorise, or undefined if the user doesn't want to repeat the earlier one. */
export const repeat = async (request: SigningRequest, earlier: EarlierOutcome, done?: string) =>
  (await askToRepeat(earlier, done)) ? { ...request, repeats: earlier.transactionId } : undefined;
