/*
 * Turns URL parameters into functions that filter, sort, cut and project table rows. Parsing
 * happens up front, so unknown operators and malformed lists throw a DatabaseError before a row is
 * looked at. Nested and/or groups are handled by recursion: each member becomes a predicate, and
 * the group combines them. toResult does not filter, so callers apply matches themselves.
 */
import { checkValue, columnType, DatabaseError } from './tables.ts';
import type { Row, Table, Value } from './tables.ts';

/** The part of the PostgREST query language that the wallet uses. Anything else is an error. */
export interface Query {
  matches(row: Row): boolean;
  hasFilter: boolean;
  /** Applies the order, the limit and the selected columns */
  toResult(rows: Row[]): Row[];
}

type Filter = (row: Row) => boolean;

const NON_FILTER_PARAMETERS = ['select', 'order', 'limit', 'on_conflict', 'columns'];

const parseError = (what: string) => new DatabaseError(400, 'PGRST100', `failed to parse ${what}`);

const compare = (a: Value | undefined, b: Value | undefined) => (a === b ? 0 : a! < b! ? -1 : 1);

const comparisons = new Map<string, (order: number) => boolean>([
  ['eq', (order) => order === 0],
  ['neq', (order) => order !== 0],
  ['lt', (order) => order < 0],
  ['lte', (order) => order <= 0],
  ['gt', (order) => order > 0],
  ['gte', (order) => order >= 0],
]);

function literal(table: Table, column: string, text: string): Value {
  const type = columnType(table, column);
  if (type === 'amount') throw parseError(`a filter on ${column}`);
  // Text and time columns keep the text as it is, so '5' stays a string there but becomes the
  // number 5 in an integer column.
  const isJsonLiteral =
    type !== 'text' && type !== 'time' && /^(true|false|-?\d+(\.\d+)?)$/.test(text);
  return checkValue(table, column, isJsonLiteral ? JSON.parse(text) : text);
}

/** Splits "(a,b(c,d))" into a and b(c,d). */
function splitList(list: string): string[] {
  if (!/^\(.*\)$/.test(list)) throw parseError(`the list ${list}`);
  const found = [''];
  let depth = 0;
  for (const character of list.slice(1, -1)) {
    if (character === '(') depth++;
    // A surplus ')' leaves depth at -1, so the check after the loop rejects the list; a missing
    // one leaves it above 0.
    if (character === ')' && --depth < 0) break;
    if (character === ',' && depth === 0) found.push('');
    else found[found.length - 1] += character;
  }
  if (depth !== 0) throw parseError(`the list ${list}`);
  return found;
}

/** For example "round" with "lt.5", or "or" with "(sender.eq.A,and(round.gt.1,round.lt.5))". */
function filterOf(table: Table, name: string, condition: string): Filter {
  if (name === 'or' || name === 'and') {
    const parts = splitList(condition).map((member) => {
      // 'and(round.gt.1,round.lt.5)' gives the group 'and' and a list for the recursion;
      // 'sender.eq.A' gives the column 'sender' and the condition 'eq.A'.
      const [, group, list, column, rest] = /^(?:(and|or)(\(.*)|(\w+)\.(.*))$/.exec(member) ?? [];
      if (!group && !column) throw parseError(`the condition ${member}`);
      return filterOf(table, (group ?? column)!, (list ?? rest)!);
    });
    return (row) => parts[name === 'or' ? 'some' : 'every']((part) => part(row));
  }
  const [, operator = '', text = ''] = /^(\w+)\.(.*)$/.exec(condition) ?? [];
  if (operator === 'in') {
    const values = splitList(text).map((member) => literal(table, name, member));
    return (row) => values.includes(row[name]!);
  }
  const comparison = comparisons.get(operator);
  if (!comparison) throw parseError(`the filter ${name}=${condition}`);
  const value = literal(table, name, text);
  // Null fails each comparison, even neq, as in SQL.
  return (row) => row[name] !== null && comparison(compare(row[name], value));
}

function orderOf(table: Table, text: string | null): (a: Row, b: Row) => number {
  const keys = (text?.split(',') ?? []).map((term) => {
    const [, column, direction] = /^(\w+)(?:\.(asc|desc))?$/.exec(term) ?? [];
    if (!column || columnType(table, column) === 'amount') throw parseError(`the order ${term}`);
    return { column, sign: direction === 'desc' ? -1 : 1 };
  });
  // The first key that differs decides, and later keys break ties. Without keys the result is 0,
  // and the stable sort keeps the stored order.
  return (a, b) =>
    keys.reduce((order, { column, sign }) => order || sign * compare(a[column], b[column]), 0);
}

export function parseQuery(table: Table, parameters: URLSearchParams): Query {
  // Iterating over the pairs keeps repeated names, so round=gt.1&round=lt.5 applies both bounds.
  const filters = [...parameters]
    .filter(([name]) => !NON_FILTER_PARAMETERS.includes(name))
    .map(([name, condition]) => filterOf(table, name, condition));
  const order = orderOf(table, parameters.get('order'));
  const limit = parameters.get('limit');
  if (limit !== null && !/^\d+$/.test(limit)) throw parseError(`the limit ${limit}`);
  const select = parameters.get('select') ?? '*';
  const columns = select === '*' ? Object.keys(table.columns) : select.split(',');
  // Called for its check alone; the type it returns is not needed.
  for (const column of columns) columnType(table, column);

  return {
    matches: (row) => filters.every((filter) => filter(row)),
    hasFilter: filters.length > 0,
    // The copy keeps the sort from reordering the caller's array. Sorting precedes the limit so
    // that the first rows in order are kept, and projection comes last so that an unselected
    // column can still be sorted by.
    toResult: (rows) =>
      [...rows]
        .sort(order)
        .slice(0, limit === null ? undefined : Number(limit))
        .map((row) => Object.fromEntries(columns.map((column) => [column, row[column] ?? null]))),
  };
}
