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

const newest = (path) =>
  statSync(path).isDirectory()
    ? Math.max(...readdirSync(path).map((name) => newest(join(path, name))), 0)
    : statSync(path).mtimeMs;

/** The web app in dist/, built anew if anything that it is made of has changed. False when that fails. */
export async function buildIfOld() {
  const page = join(root, 'dist/index.html');
  const isBuilt = existsSync(page);
  if (isBuilt && sources.every((source) => newest(join(root, source)) < statSync(page).mtimeMs))
    return true;
  return (await run('node', ['scripts/build.mjs', 'web'])) === 0;
}
