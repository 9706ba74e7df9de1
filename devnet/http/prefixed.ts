import type { Routes } from './routes.ts';

/** The same routes below a path: 'GET /health' below '/zun/algod' is 'GET /zun/algod/health'. */
export const prefixed = (prefix: string, routes: Routes): Routes =>
  Object.fromEntries(
    Object.entries(routes).map(([route, handler]) => [route.replace(' ', ` ${prefix}`), handler]),
  );
