import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './tools.mjs';

const sources = [
  'src',
  'assets',
  'public',
  'index.ts',
  'app.config.ts',
  'metro.config.js',
  'package-lock.json',
];

const lastModified = (path) =>
  statSync(path).isDirectory()
    ? Math.max(...readdirSync(path).map((name) => lastModified(join(path, name))), 0)
    : statSync(path).mtimeMs;

/** Builds the web app into dist/ unless it is up to date. Resolves to false if that fails. */
export async function buildIfOutdated() {
  const page = join(root, 'dist/index.html');
  const isBuilt = existsSync(page);
  if (
    isBuilt &&
    sources.every((source) => lastModified(join(root, source)) < statSync(page).mtimeMs)
  )
    return true;
  return (await run('node', ['scripts/build.mjs', 'web'])) === 0;
}
