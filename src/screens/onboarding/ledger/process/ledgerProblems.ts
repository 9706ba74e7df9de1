import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
  LedgerUserRejectedError,
} from '@/services/model/errors';
import { isLocked } from '@/services/ledger/transport/transportErrors';
import { errorMessage } from '@/utils/errors/errorMessage';

/** Problems that the user can solve on the device. */
export type LedgerProblem = 'disconnected' | 'locked' | 'appNotOpen' | 'notResponding';

export const instructions: Record<LedgerProblem, string> = {
  disconnected: 'Connect your Ledger and unlock it.',
  locked: 'Unlock your Ledger.',
  appNotOpen: 'Open the Algorand app on your Ledger.',
  notResponding: 'Answer what your Ledger still asks, or connect it again.',
};

export function findLedgerProblem(error: unknown): LedgerProblem | undefined {
  if (error instanceof LedgerDeviceNotConnectedError) return 'disconnected';
  if (error instanceof LedgerAppNotOpenError) return 'appNotOpen';
  if (!(error instanceof LedgerAccountError)) return undefined;
  if (isLocked(error)) return 'locked';
  return error.code === 'LEDGER_COMMUNICATION_ERROR' ? 'notResponding' : undefined;
}

/** The error's message and, if it doesn't say so itself, what the user can do. */
export function describeLedgerError(error: unknown, fallback: string): string {
  const message = (error instanceof Error && errorMessage(error)) || fallback;
  const problem = findLedgerProblem(error);
  if (error instanceof LedgerUserRejectedError) {
    return `${message}\n\nTry again, and approve the address on your Ledger if it is the one shown here.`;
  }
  return problem && problem !== 'appNotOpen' ? `${message}\n\n${instructions[problem]}` : message;
}
