import { isPrice } from './prices';
import { isBaseUnits } from '@/utils/numbers/parseBaseUnits';
import { quoteUnlessName, sanitizeSymbol } from '@/utils/sanitizeText';

/** Fields that must be strings. The other fields are not objects or arrays either. */
const TEXT_FIELDS = new Set(
  'name symbol imageUrl note sender receiver owner spender transactionId'.split(' '),
);
/** Longer texts are dropped, as names and picture URLs are stored. No real one is that long. */
const MAX_TEXT_LENGTH = 4_000;
/** Chosen by a token's creator, so they can contain anything. */
const SANITIZED_FIELDS = new Map([
  ['name', quoteUnlessName],
  ['symbol', sanitizeSymbol],
]);
/** The latest time that a `Date` can represent, in seconds. */
const MAX_TIMESTAMP = 8.64e12;

export interface RowRules {
  /** The field with an amount in base units. */
  amountField?: string;
  /** Rows without all of these are left out. */
  requiredFields?: readonly string[];
}

type Row = Record<string, unknown>;

/** The valid rows, without their invalid fields. */
export const readRows = (rows: unknown[], rules: RowRules): Row[] =>
  rows.flatMap((row) => {
    const validRow = readRow(row, rules);
    if (validRow) return [validRow];
    console.warn('Lodan API row left out, as it cannot be read');
    return [];
  });

function readRow(
  row: unknown,
  { amountField = '', requiredFields = [] }: RowRules,
): Row | undefined {
  if (typeof row !== 'object' || row === null) return undefined;
  const received = row as Row;
  const amount = received[amountField] || 0;
  if (!isBaseUnits(amount)) return undefined;
  const fields = Object.entries(received).map(([field, value]) => [field, readField(field, value)]);
  const isUnchanged = fields.every(([field, value]) => value === received[field as string]);
  const isDefined = ([, value]: unknown[]) => value !== undefined;
  const result: Row = isUnchanged ? received : Object.fromEntries(fields.filter(isDefined));
  return requiredFields.every((field) => result[field] != null) ? result : undefined;
}

/** Undefined for an invalid value. */
function readField(field: string, value: unknown): unknown {
  if (value != null && !isValidField(field, value)) return undefined;
  return value ? (SANITIZED_FIELDS.get(field)?.(value) ?? value) : value;
}

function isValidField(field: string, value: unknown): boolean {
  if (typeof value === 'string' && value.length > MAX_TEXT_LENGTH) return false;
  if (TEXT_FIELDS.has(field)) return typeof value === 'string';
  if (field === 'contractId') return Number.isSafeInteger(value) && Number(value) > 0; // 0 is the coin
  if (field === 'usdValue') return isPrice(Number(value));
  if (field === 'timestamp') return typeof value === 'number' && Math.abs(value) <= MAX_TIMESTAMP;
  return typeof value !== 'object';
}
