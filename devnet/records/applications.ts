import type { Chain } from '../chain/Chain.ts';
import type { App, LocalState, StateValue } from '../chain/types.ts';
import { fromKey, toKey } from '../chain/contracts/bytes.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Request } from '../http/routes.ts';

export function appOf(chain: Chain, id: string | undefined): App {
  const app = chain.ledger.apps.get(Number(id));
  if (!app) throw new HttpError(404, `application does not exist: ${id}`);
  return app;
}

const keyValues = (state: [string, StateValue][]) =>
  state.map(([key, value]) => ({
    key: base64(fromKey(key)),
    value:
      typeof value === 'bigint'
        ? { type: 2, uint: value, bytes: '' }
        : { type: 1, uint: 0, bytes: base64(value) },
  }));

const schemaOf = (state: [string, StateValue][]) => {
  const numbers = state.filter(([, value]) => typeof value === 'bigint').length;
  return { 'num-uint': numbers, 'num-byte-slice': state.length - numbers };
};

/** A program that approves everything. The real code of the contracts is in chain/contracts/. */
const PROGRAM = base64(Uint8Array.of(10, 0x81, 1));

export function appRecord(chain: Chain, app: App) {
  const globals = chain.ledger.globals.of(app.id).entries();
  return {
    id: app.id,
    params: {
      creator: app.creator,
      'approval-program': PROGRAM,
      'clear-state-program': PROGRAM,
      'global-state': keyValues(globals),
      'global-state-schema': schemaOf(globals),
      'local-state-schema': { 'num-uint': 1, 'num-byte-slice': 0 },
    },
  };
}

export function localStateRecord(id: number, { values }: LocalState) {
  const locals = Object.entries(values);
  return { id, schema: schemaOf(locals), 'key-value': keyValues(locals) };
}

/** The name in the query has the form "b64:…" or "str:…". */
export function boxRecord(chain: Chain, { params, query }: Request) {
  const app = appOf(chain, params.id);
  const [, encoding, text] = /^(b64|str):(.*)$/s.exec(query.get('name') ?? '') ?? [];
  if (!encoding) throw new HttpError(400, 'the box name must have the form "encoding:value"');
  const name = Buffer.from(text!, encoding === 'b64' ? 'base64' : 'utf8');
  const value = chain.ledger.boxes.of(app.id).get(toKey(name));
  if (!value) throw new HttpError(404, 'box not found');
  return { name: base64(name), round: chain.lastRound, value: base64(value) };
}

export const boxNames = (chain: Chain, app: App) =>
  chain.ledger.boxes
    .of(app.id)
    .keys()
    .sort()
    .map((name) => ({ name: base64(fromKey(name)) }));
