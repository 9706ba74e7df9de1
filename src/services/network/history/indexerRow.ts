import type { IndexerRow } from './transactionRecords';

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isInteger: Check = (value) => typeof value === 'bigint' || Number.isSafeInteger(value);
/** Seconds, within the range of `Date`. */
const isTime: Check = (value) => typeof value === 'number' && Math.abs(value) <= 8.64e12;
const hasValidFields: Check = (object) =>
  typeof object === 'object' &&
  Object.entries(object ?? {}).every(
    ([field, value]) => value == null || (CHECKS.get(field)?.(value) ?? true),
  );
const areTexts: Check = (value) => Array.isArray(value) && value.every(isText);
const areRows: Check = (value) => Array.isArray(value) && value.every(isIndexerRow);

/** How to validate the fields that the wallet uses, in the row and in its nested objects. */
const CHECKS = new Map<string, Check>([
  ...[
    'id',
    'sender',
    'receiver',
    'close-remainder-to',
    'close-to',
    'note',
    'group',
    'on-completion',
    'tx-type',
    'rekey-to',
  ].map((field): [string, Check] => [field, isText]),
  ...['fee', 'confirmed-round', 'amount', 'close-amount', 'asset-id', 'application-id'].map(
    (field): [string, Check] => [field, isInteger],
  ),
  ['round-time', isTime],
  ['payment-transaction', hasValidFields],
  ['asset-transfer-transaction', hasValidFields],
  ['asset-config-transaction', hasValidFields],
  ['application-transaction', hasValidFields],
  ['application-args', areTexts],
  ['inner-txns', areRows],
]);

export const isIndexerRow = (row: unknown): row is IndexerRow =>
  hasValidFields(row) && isText((row as IndexerRow | null)?.sender);
