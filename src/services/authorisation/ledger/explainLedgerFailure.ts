import { LedgerAccountError } from '@/services/model/errors';
import { explainFailure } from '@/services/transactions/explainFailure';
import { findCause } from '@/utils/errors/errorCauses';

/** Replaces the messages of the Bluetooth library, which users wouldn't understand. */
export function explainLedgerFailure(failure: Error): string {
  const device = findCause(failure, LedgerAccountError);
  if (!device) return explainFailure(failure);
  const { message = '', errorCode } = (device.cause ?? {}) as Partial<
    Error & { errorCode: number }
  >;
  if (/time(d )?out/i.test(message))
    return 'Connection timeout. Please ensure your Ledger device is unlocked and the Algorand app is open.';
  if (errorCode !== undefined)
    return 'Bluetooth connection failed. Please ensure your Ledger device is connected and unlocked.';
  return device.message;
}
