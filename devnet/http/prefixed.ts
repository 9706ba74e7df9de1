import type { Routes } from './routes.ts';

/** Adds a prefix to the paths: 'GET /health' becomes 'GET /zun/algod/health'. */
export const prefixed = (prefix: string, routes: Routes): Routes =>
  Object.fromEntries(
    Object.entries(routes).map(([route, handler]) => [route.replace(' ', ` ${prefix}`), handler]),
  );
