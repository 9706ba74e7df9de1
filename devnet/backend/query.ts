import { checkValue, columnType, DatabaseError } from './tables.ts';
import type { Row, Table, Value } from './tables.ts';

/** The part of the query language that the wallet speaks. Anything else is refused, never skipped. */
export interface Query {
  matches(row: Row): boolean;
  hasFilter: boolean;
  /** Orders, cuts to the limit and keeps the columns that were asked for */
  shape(rows: Row[]): Row[];
}

type Filter = (row: Row) => boolean;

const NO_FILTERS = ['select', 'order', 'limit', 'on_conflict', 'columns'];

const unknown = (what: string) => new DatabaseError(400, 'PGRST100', `failed to parse ${what}`);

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
  if (type === 'amount') throw unknown(`a filter on ${column}`);
  const isSpelled = type !== 'text' && type !== 'time' && /^(true|false|-?\d+(\.\d+)?)$/.test(text);
  return checkValue(table, column, isSpelled ? JSON.parse(text) : text);
}

/** The members of "(a,b(c,d))": a and b(c,d). */
function members(list: string): string[] {
  if (!/^\(.*\)$/.test(list)) throw unknown(`the list ${list}`);
  const found = [''];
  let depth = 0;
  for (const character of list.slice(1, -1)) {
    if (character === '(') depth++;
    if (character === ')' && --depth < 0) break;
    if (character === ',' && depth === 0) found.push('');
    else found[found.length - 1] += character;
  }
  if (depth !== 0) throw unknown(`the list ${list}`);
  return found;
}

/** Such as "round" with "lt.5", or "or" with "(sender.eq.A,and(round.gt.1,round.lt.5))". */
function filterOf(table: Table, name: string, condition: string): Filter {
  if (name === 'or' || name === 'and') {
    const parts = members(condition).map((member) => {
      const [, group, list, column, rest] = /^(?:(and|or)(\(.*)|(\w+)\.(.*))$/.exec(member) ?? [];
      if (!group && !column) throw unknown(`the condition ${member}`);
      return filterOf(table, (group ?? column)!, (list ?? rest)!);
    });
    return (row) => parts[name === 'or' ? 'some' : 'every']((part) => part(row));
  }
  const [, operator = '', text = ''] = /^(\w+)\.(.*)$/.exec(condition) ?? [];
  if (operator === 'in') {
    const values = members(text).map((member) => literal(table, name, member));
    return (row) => values.includes(row[name]!);
  }
  const holds = comparisons.get(operator);
  if (!holds) throw unknown(`the filter ${name}=${condition}`);
  const value = literal(table, name, text);
  return (row) => row[name] !== null && holds(compare(row[name], value));
}

function orderOf(table: Table, text: string | null): (a: Row, b: Row) => number {
  const keys = (text?.split(',') ?? []).map((term) => {
    const [, column, direction] = /^(\w+)(?:\.(asc|desc))?$/.exec(term) ?? [];
    if (!column || columnType(table, column) === 'amount') throw unknown(`the order ${term}`);
    return { column, sign: direction === 'desc' ? -1 : 1 };
  });
  return (a, b) =>
    keys.reduce((order, { column, sign }) => order || sign * compare(a[column], b[column]), 0);
}

export function parseQuery(table: Table, parameters: URLSearchParams): Query {
  const filters = [...parameters]
    .filter(([name]) => !NO_FILTERS.includes(name))
    .map(([name, condition]) => filterOf(table, name, condition));
  const order = orderOf(table, parameters.get('order'));
  const limit = parameters.get('limit');
  if (limit !== null && !/^\d+$/.test(limit)) throw unknown(`the limit ${limit}`);
  const select = parameters.get('select') ?? '*';
  const columns = select === '*' ? Object.keys(table.columns) : select.split(',');
  for (const column of columns) columnType(table, column);

  return {
    matches: (row) => filters.every((filter) => filter(row)),
    hasFilter: filters.length > 0,
    shape: (rows) =>
      [...rows]
        .sort(order)
        .slice(0, limit === null ? undefined : Number(limit))
        .map((row) => Object.fromEntries(columns.map((column) => [column, row[column] ?? null]))),
  };
}
