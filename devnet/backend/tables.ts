/**
 * Describes the tables as data and checks names and values against that description. `tables` is
 * the source of both the `TableName` type and the runtime check `isTableName`. `checkValue` finds
 * a column's type with `columnType` and applies the validator for it; each failure is a
 * `DatabaseError` that holds what an HTTP reply needs.
 */
export const SCHEMA = 'zunwallet';

export type Value = string | number | boolean | null;
export type Row = Record<string, Value>;

/** 'amount' is a whole number of any size, as decimal text. */
export type ColumnType = 'text' | 'integer' | 'number' | 'amount' | 'boolean' | 'time';

export interface Table {
  columns: Record<string, ColumnType>;
  /** The columns of the unique key */
  unique: string[];
  /** Columns without a default are required */
  defaults?: Row;
  /** 'public' rows come from the chain and are read-only. 'device' rows belong to one device. */
  access: 'public' | 'device';
}

/**
 * `as const` keeps the literal types: widened to `string`, they would no longer fit `ColumnType`
 * in the tables below.
 */
const onChain = { txid: 'text', round: 'integer', timestamp: 'integer' } as const;

/**
 * `satisfies` checks each entry but keeps the exact keys. With a type annotation instead,
 * `TableName` would be just `string`.
 */
export const tables = {
  messages: {
    access: 'public',
    unique: ['txid'],
    columns: { ...onChain, sender: 'text', receiver: 'text', note: 'text', version: 'integer' },
  },
  message_keys: {
    access: 'public',
    unique: ['txid'],
    columns: { ...onChain, address: 'text', messaging_public_key: 'text' },
  },
  wallet_events: {
    access: 'public',
    unique: ['id'],
    columns: {
      ...onChain,
      id: 'integer',
      event_type: 'text',
      sender: 'text',
      receiver: 'text',
      amount: 'amount',
      contract_id: 'integer',
      token_id: 'amount',
    },
  },
  push_tokens: {
    access: 'device',
    unique: ['device_id', 'push_token'],
    columns: {
      device_id: 'text',
      push_token: 'text',
      platform: 'text',
      last_active_at: 'time',
      is_valid: 'boolean',
    },
    defaults: { is_valid: true },
  },
  account_subscriptions: {
    access: 'device',
    unique: ['device_id', 'account_address'],
    columns: {
      device_id: 'text',
      account_address: 'text',
      notify_messages: 'boolean',
      notify_zun_payments: 'boolean',
      notify_arc200_transfers: 'boolean',
      notify_arc72_transfers: 'boolean',
      notify_outgoing_confirmations: 'boolean',
      notify_price_alerts: 'boolean',
      min_zun_amount: 'integer',
      min_arc200_amount: 'integer',
      price_alert_threshold_percent: 'number',
      updated_at: 'time',
    },
  },
} satisfies Record<string, Table>;

export type TableName = keyof typeof tables;

/**
 * Tests own properties, so that a name like `constructor` from a URL isn't taken for a table.
 */
export const isTableName = (name: string): name is TableName => Object.hasOwn(tables, name);

/** An error with the same status and code as the real service's. */
export class DatabaseError extends Error {
  /**
   * Becomes the HTTP status, while `code` and the message go into the reply's body.
   */
  readonly status: number;
  readonly code: string;

  constructor(status: number, code: string, message: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

export function columnType(table: Table, column: string): ColumnType {
  if (!Object.hasOwn(table.columns, column))
    throw new DatabaseError(400, '42703', `column ${column} does not exist`);
  return table.columns[column]!;
}

/**
 * The record type demands a validator for each column type. None of them accepts `null`.
 */
const validators: Record<ColumnType, (value: unknown) => boolean> = {
  text: (value) => typeof value === 'string',
  // Refuses integers above 2^53 - 1, which a JavaScript number can't hold exactly.
  integer: (value) => Number.isSafeInteger(value),
  number: (value) => Number.isFinite(value),
  // Digits alone: `'250'` passes, while `'-1'`, `'1.5'`, `''` and the number 250 fail.
  amount: (value) => typeof value === 'string' && /^\d+$/.test(value),
  boolean: (value) => typeof value === 'boolean',
  time: (value) => typeof value === 'string' && !Number.isNaN(Date.parse(value)),
};

/**
 * Returns the value as it came, without conversion: the text `'5'` is refused for an integer
 * column, not turned into 5.
 */
export function checkValue(table: Table, column: string, value: unknown): Value {
  const type = columnType(table, column);
  if (!validators[type](value))
    throw new DatabaseError(400, '22P02', `invalid input for ${type} column ${column}: ${value}`);
  return value as Value;
}
