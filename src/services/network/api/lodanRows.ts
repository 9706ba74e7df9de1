import { isPrice } from './prices';
import { isBaseUnits } from '@/utils/numbers/parseBaseUnits';
import { sanitizeText } from '@/utils/sanitizeText';

/** Fields that hold texts. All others hold plain values too: nothing in a row has parts of its own. */
const TEXT_FIELDS = new Set(
  'name symbol imageUrl note sender receiver owner spender transactionId'.split(' '),
);
/** More letters than any of them needs: names and pictures' addresses are stored. */
const MAX_TEXT_LENGTH = 4_000;
/** Of a token, given by whoever made it. */
const SANITIZED_FIELDS = new Set(['name', 'symbol']);
/** The last moment that a date can tell, in seconds. */
const MAX_TIMESTAMP = 8.64e12;

export interface RowRules {
  /** What the row tells in base units. */
  amountField?: string;
  /** Without these nothing can be shown of it. */
  requiredFields?: readonly string[];
}

type Row = Record<string, unknown>;

/** The rows that can be read, each without the fields that hold something else than they should. */
export const readRows = (rows: unknown[], rules: RowRules): Row[] =>
  rows.flatMap((row) => {
    const read = readRow(row, rules);
    if (read) return [read];
    console.warn('Lodan API row left out, as it cannot be read');
    return [];
  });

function readRow(
  row: unknown,
  { amountField = '', requiredFields = [] }: RowRules,
): Row | undefined {
  if (typeof row !== 'object' || row === null) return undefined;
  const told = row as Row;
  const amount = told[amountField] || 0;
  if (!isBaseUnits(amount)) return undefined;
  const fields = Object.entries(told).map(([field, value]) => [field, readField(field, value)]);
  const isWhole = fields.every(([field, value]) => value === told[field as string]);
  const isThere = ([, value]: unknown[]) => value !== undefined;
  const read: Row = isWhole ? told : Object.fromEntries(fields.filter(isThere));
  return requiredFields.every((field) => read[field] != null) ? read : undefined;
}

/** Nothing for one that holds something else than it should. */
function readField(field: string, value: unknown): unknown {
  if (value != null && !isValidField(field, value)) return undefined;
  return value && SANITIZED_FIELDS.has(field) ? sanitizeText(value) : value;
}

function isValidField(field: string, value: unknown): boolean {
  if (typeof value === 'string' && value.length > MAX_TEXT_LENGTH) return false;
  if (TEXT_FIELDS.has(field)) return typeof value === 'string';
  if (field === 'contractId') return Number.isSafeInteger(value) && Number(value) > 0; // 0 is the coin
  if (field === 'usdValue') return isPrice(Number(value));
  if (field === 'timestamp') return typeof value === 'number' && Math.abs(value) <= MAX_TIMESTAMP;
  return typeof value !== 'object';
}
