import type { Backend } from '../backend/Backend.ts';
import { realtime } from '../backend/realtime.ts';
import { restRoutes } from '../backend/rest.ts';
import { isTableName } from '../backend/tables.ts';
import type { Row, TableName } from '../backend/tables.ts';
import { prefixed } from '../http/prefixed.ts';
import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import type { World } from '../world.ts';

interface Control {
  delayed?: boolean;
  insert?: Record<string, Row[]>;
  remove?: Record<string, Row>;
}

function tableName(name: string): TableName {
  if (!isTableName(name)) throw new HttpError(400, `There is no table ${name}`);
  return name;
}

function control(backend: Backend, { delayed, insert = {}, remove = {} }: Control): void {
  for (const [name, pattern] of Object.entries(remove))
    backend.rows[tableName(name)] = backend.rows[tableName(name)].filter((row) =>
      Object.entries(pattern).some(([column, value]) => row[column] !== value),
    );
  for (const [name, rows] of Object.entries(insert)) backend.rows[tableName(name)].push(...rows);
  if (delayed !== undefined) backend.setDelayed(delayed);
}

/** The hosted back end: messages, messaging keys, events and notification subscriptions. */
export const backendRoutes = ({ backend }: World): Routes => ({
  ...prefixed('/backend', {
    ...restRoutes(backend),
    'WS /realtime/v1/websocket': realtime(backend),
  }),
  'GET /control/backend': () => backend.rows,
  'POST /control/backend': (request) => control(backend, request.json()),
});
