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
  'config',
  'package-lock.json',
  'patches',
];

const lastModified = (path) =>
  statSync(path).isDirectory()
    ? Math.max(...readdirSync(path).map((name) => lastModified(join(path, name))), 0)
    : statSync(path).mtimeMs;

/** Whether this file of a build exists, and is newer than these and the app's own sources. */
export function isUpToDate(built, ...moreSources) {
  const file = join(root, built);
  if (!existsSync(file)) return false;
  const builtAt = statSync(file).mtimeMs;
  return [...sources, ...moreSources].every((source) => lastModified(join(root, source)) < builtAt);
}

/** Builds the app into its folder unless it is up to date. Resolves to false if that fails. */
export const buildIfOutdated = async (platform, env) =>
  isUpToDate(platform === 'web' ? 'dist/index.html' : `dist-${platform}/bundle.js`) ||
  (await run('node', ['scripts/build.mjs', platform], { env })) === 0;
