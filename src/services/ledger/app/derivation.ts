import { LedgerAccountError } from '@/services/model/errors';

const DERIVATION_BASE_PATH = "m/44'/283'";
const MAX_DERIVATION_INDEX = 2 ** 31 - 1;

const invalid = (message: string, code = 'LEDGER_INVALID_DERIVATION_INDEX') =>
  new LedgerAccountError(message, code);

export function getDerivationPath(index: number): string {
  if (!Number.isInteger(index) || index < 0)
    throw invalid('Derivation index must be a non-negative integer');
  if (index > MAX_DERIVATION_INDEX)
    throw invalid(`Derivation index exceeds maximum of ${MAX_DERIVATION_INDEX}`);
  return `${DERIVATION_BASE_PATH}/${index}'/0/0`;
}

export function requireRange(startIndex: number, count: number): void {
  if (!Number.isInteger(startIndex) || startIndex < 0)
    throw invalid('startIndex must be a non-negative integer');
  if (!Number.isInteger(count) || count <= 0)
    throw invalid('count must be a positive integer', 'LEDGER_INVALID_DERIVATION_COUNT');
  if (startIndex + count - 1 > MAX_DERIVATION_INDEX)
    throw invalid(`Derivation range exceeds maximum of ${MAX_DERIVATION_INDEX}`);
}
