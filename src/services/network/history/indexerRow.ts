import type { IndexerRow } from './transactionRecords';

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isWhole: Check = (value) => typeof value === 'bigint' || Number.isSafeInteger(value);
/** In seconds, as far as a date can tell. */
const isTime: Check = (value) => typeof value === 'number' && Math.abs(value) <= 8.64e12;
const isPart: Check = (value) =>
  typeof value === 'object' &&
  Object.entries(value ?? {}).every(
    ([field, held]) => held == null || (CHECKS.get(field)?.(held) ?? true),
  );
const areRows: Check = (value) => Array.isArray(value) && value.every(isIndexerRow);

/** What the fields that the wallet reads must hold, in the row and in its parts. */
const CHECKS = new Map<string, Check>([
  ...[
    'id',
    'sender',
    'receiver',
    'close-remainder-to',
    'close-to',
    'note',
    'tx-type',
    'rekey-to',
  ].map((field): [string, Check] => [field, isText]),
  ...['fee', 'confirmed-round', 'amount', 'close-amount', 'asset-id', 'application-id'].map(
    (field): [string, Check] => [field, isWhole],
  ),
  ['round-time', isTime],
  ['payment-transaction', isPart],
  ['asset-transfer-transaction', isPart],
  ['asset-config-transaction', isPart],
  ['application-transaction', isPart],
  ['inner-txns', areRows],
]);

export const isIndexerRow = (row: unknown): row is IndexerRow =>
  isPart(row) && isText((row as IndexerRow | null)?.sender);
