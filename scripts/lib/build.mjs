import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './tools.mjs';

const sources = [
  'src',
  'assets',
  'public',
  'index.ts',
  'app.config.ts',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
  'patches',
];

const lastModified = (path) =>
  statSync(path).isDirectory()
    ? Math.max(...readdirSync(path).map((name) => lastModified(join(path, name))), 0)
    : statSync(path).mtimeMs;

/** Whether the folder contains a web build that is newer than these and the app's own sources. */
export function isUpToDate(folder, ...moreSources) {
  const page = join(root, folder, 'index.html');
  if (!existsSync(page)) return false;
  const builtAt = statSync(page).mtimeMs;
  return [...sources, ...moreSources].every((source) => lastModified(join(root, source)) < builtAt);
}

/** Builds the web app into dist/ unless it is up to date. Resolves to false if that fails. */
export const buildIfOutdated = async () =>
  isUpToDate('dist') || (await run('node', ['scripts/build.mjs', 'web'])) === 0;
