import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
  LedgerUserRejectedError,
} from '@/services/model/errors';
import { isLocked } from '@/services/ledger/transport/transportErrors';
import { errorMessage } from '@/utils/errors/errorMessage';

/** Why a device gives no answers until its user does something about it. */
export type Obstacle = 'away' | 'locked' | 'otherApp' | 'silent';

export const remedies: Record<Obstacle, string> = {
  away: 'Connect your Ledger and unlock it.',
  locked: 'Unlock your Ledger.',
  otherApp: 'Open the Algorand app on your Ledger.',
  silent: 'Answer what your Ledger still asks, or connect it again.',
};

export function obstacleIn(error: unknown): Obstacle | undefined {
  if (error instanceof LedgerDeviceNotConnectedError) return 'away';
  if (error instanceof LedgerAppNotOpenError) return 'otherApp';
  if (!(error instanceof LedgerAccountError)) return undefined;
  if (isLocked(error)) return 'locked';
  return error.code === 'LEDGER_COMMUNICATION_ERROR' ? 'silent' : undefined;
}

/** What went wrong, and what to do about it where the first doesn't say so. */
export function obstacleText(error: unknown, fallback: string): string {
  const message = (error instanceof Error && errorMessage(error)) || fallback;
  const obstacle = obstacleIn(error);
  if (error instanceof LedgerUserRejectedError) {
    return `${message}\n\nTry again, and approve the address on your Ledger if it is the one shown here.`;
  }
  return obstacle && obstacle !== 'otherApp' ? `${message}\n\n${remedies[obstacle]}` : message;
}
