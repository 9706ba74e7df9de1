/*
 * Answers REST requests on the backend's table rows. Each route leads to `handle`, which checks
 * the key, schema and table name, selects the rows the caller may see, and passes them to an
 * optional write operation. The operations don't touch the backend: they return new arrays, and
 * `handle` stores the result once its last check has passed. A `DatabaseError` thrown anywhere on
 * this path becomes a JSON reply in `restRoutes`.
 */
import { toJson } from '../http/json.ts';
import { Reply } from '../http/routes.ts';
import type { Handler, Request, Routes } from '../http/routes.ts';
import { ANON_KEY } from './Backend.ts';
import type { Backend } from './Backend.ts';
import { parseQuery } from './query.ts';
import { checkValue, DatabaseError, isTableName, SCHEMA, tables } from './tables.ts';
import type { Row, Table, TableName } from './tables.ts';

interface Access {
  request: Request;
  table: Table;
  /** All rows of the table, and those that the caller may access and that match the query */
  all: Row[];
  matching: Row[];
}

/** Returns the changed rows, and all rows of the table after the change. */
type Operation = (access: Access) => { affected: Row[]; after: Row[] };

const header = ({ headers }: Request, name: string) => String(headers[name] ?? '');
/**
 * A substring test, because one header can carry several preferences, like
 * `resolution=merge-duplicates,return=representation`.
 */
const prefers = (request: Request, preference: string) =>
  header(request, 'prefer').includes(preference);
/**
 * Identifies a row by its unique columns, in the order of `table.unique`. For `push_tokens`,
 * device `d1` with token `t1` gives the array `["d1","t1"]` as text, so rows can be compared as
 * strings.
 */
const keyOf = (table: Table, row: Row) => toJson(table.unique.map((column) => row[column]));
const json = (status: number, value: unknown) =>
  new Reply(status, toJson(value), { 'Content-Type': 'application/json' });

/**
 * A request without the header yields `''`, so the first test keeps it from matching a row whose
 * `device_id` is empty. Rows without a `device_id` column belong to nobody.
 */
const isOwn = (request: Request, row: Row) =>
  row.device_id !== '' && row.device_id === header(request, 'x-device-id');

/**
 * Throws at the first unknown column or wrong value. It doesn't look for missing columns, so
 * `update` can use it for partial rows.
 */
const validateRow = (table: Table, values: object): Row =>
  Object.fromEntries(
    Object.entries(values).map(([column, value]) => [column, checkValue(table, column, value)]),
  );

/**
 * Adds to a copy row by row, so a later row of the same request also sees the earlier ones as
 * duplicates. Without a `resolution` preference, a duplicate is appended here and then refused by
 * the key check in `handle`.
 */
const insert: Operation = ({ request, table, all }) => {
  const target = request.query.get('on_conflict');
  // Sorting makes the column order irrelevant: `push_token,device_id` is accepted too. The key is
  // copied first, as `sort` would reorder the shared table definition.
  if (target !== null && target.split(',').sort().join() !== [...table.unique].sort().join())
    throw new DatabaseError(400, '42P10', `no unique constraint matches ${target}`);
  const after = [...all];
  const affected: Row[] = [];
  // The body is one object or an array of them; wrapping and flattening gives a list in both
  // cases.
  for (const values of [request.json<object | object[]>()].flat()) {
    const given = validateRow(table, values);
    if (!isOwn(request, given)) throw accessError();
    const index = after.findIndex((row) => keyOf(table, row) === keyOf(table, given));
    if (index >= 0 && prefers(request, 'resolution=ignore-duplicates')) continue;
    const isMerge = index >= 0 && prefers(request, 'resolution=merge-duplicates');
    // Later spreads win: defaults, then the stored row when merging, then the given values. A
    // merge that omits `is_valid` thus keeps a stored `false` instead of returning to the default
    // `true`.
    const row = { ...table.defaults, ...(isMerge ? after[index] : {}), ...given };
    const missing = Object.keys(table.columns).find((column) => !(column in row));
    if (missing) throw new DatabaseError(400, '23502', `null value in column ${missing}`);
    after[isMerge ? index : after.length] = row;
    affected.push(row);
  }
  return { affected, after };
};

/**
 * `affected` has the same order as `matching`, so an index in one is valid in the other. For a row
 * that didn't match, `indexOf` gives -1, the lookup gives `undefined`, and the row stays as it is.
 */
const update: Operation = ({ request, table, all, matching }) => {
  const changes = validateRow(table, request.json());
  const affected = matching.map((row) => ({ ...row, ...changes }));
  // Tests the rows after the change, so a device can't hand its row to another one by changing
  // `device_id`.
  if (!affected.every((row) => isOwn(request, row))) throw accessError();
  return { affected, after: all.map((row) => affected[matching.indexOf(row)] ?? row) };
};

/**
 * Compares by identity, which works because `matching` holds the same objects as `all`.
 */
const remove: Operation = ({ all, matching }) => ({
  affected: matching,
  after: all.filter((row) => !matching.includes(row)),
});

const accessError = () =>
  new DatabaseError(401, '42501', 'new row violates row-level security policy');

function tableNameOf(request: Request): TableName {
  if (header(request, 'apikey') !== ANON_KEY)
    throw new DatabaseError(401, 'PGRST301', 'Invalid API key');
  const schema = header(request, request.method === 'GET' ? 'accept-profile' : 'content-profile');
  if (schema !== SCHEMA) throw new DatabaseError(406, 'PGRST106', `Invalid schema: ${schema}`);
  const name = request.params.table!;
  if (!isTableName(name)) throw new DatabaseError(404, 'PGRST205', `No table ${name}`);
  return name;
}

function handle(backend: Backend, request: Request, write?: Operation): Reply {
  const name = tableNameOf(request);
  const table: Table = tables[name];
  if (write && table.access === 'public')
    throw new DatabaseError(401, '42501', `permission denied for table ${name}`);
  const query = parseQuery(table, request.query);
  // An insert selects no existing rows, so it needs no filter. For the others, a forgotten filter
  // would hit all rows of the device.
  if (write && write !== insert && !query.hasFilter)
    throw new DatabaseError(400, '21000', `${request.method} requires a filter`);
  const all = backend.rows[name];
  const matching = all.filter(
    (row) => (table.access === 'public' || isOwn(request, row)) && query.matches(row),
  );
  const change = write?.({ request, table, all, matching });
  const rows = query.toResult(change?.affected ?? matching);
  const wantsOne = header(request, 'accept').includes('vnd.pgrst.object');
  // Must stay before the rows are stored: an update that asks for one object but matches two rows
  // fails here without a trace.
  if (wantsOne && rows.length !== 1)
    throw new DatabaseError(406, 'PGRST116', `The result contains ${rows.length} rows`);
  if (change) {
    // Three rows with two distinct keys give 2 < 3, so two of them share a key.
    if (new Set(change.after.map((row) => keyOf(table, row))).size < change.after.length)
      throw new DatabaseError(409, '23505', 'duplicate key value violates unique constraint');
    backend.rows[name] = change.after;
    if (!prefers(request, 'return=representation'))
      return new Reply(write === insert ? 201 : 204, '');
  }
  return json(write === insert ? 201 : 200, wantsOne ? rows[0] : rows);
}

/** The REST API of the tables. A request with an error changes nothing. */
export function restRoutes(backend: Backend): Routes {
  const route =
    (write?: Operation): Handler =>
    (request) => {
      try {
        return handle(backend, request, write);
      } catch (error) {
        // Other errors are not answers of the database, so they go on to the caller of the
        // handler.
        if (!(error instanceof DatabaseError)) throw error;
        const { status, code, message } = error;
        return json(status, { code, message, details: null, hint: null });
      }
    };
  return {
    'GET /rest/v1/:table': route(),
    'POST /rest/v1/:table': route(insert),
    'PATCH /rest/v1/:table': route(update),
    'DELETE /rest/v1/:table': route(remove),
  };
}
