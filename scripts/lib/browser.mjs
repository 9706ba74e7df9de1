import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { tmpdir } from 'node:os';
import { fileURLToPath } from 'node:url';

const canRun = (path, env = process.env) => {
  try {
    execFileSync(path, ['--version'], { env, stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
};

/** Prefers an installed browser. Otherwise uses the one in the package @sparticuz/chromium. */
export async function findBrowser() {
  const candidates = [process.env.CHROMIUM, 'chromium', 'google-chrome', 'chromium-browser'];
  for (const name of candidates) {
    if (!name) continue;
    if (name.includes('/')) return { path: name, env: {} };
    try {
      return { path: execFileSync('which', [name], { encoding: 'utf8' }).trim(), env: {} };
    } catch {
      // not installed under this name
    }
  }
  const { default: packaged } = await import('@sparticuz/chromium');
  const path = await packaged.executablePath();
  if (canRun(path)) return { path, env: {} };
  // The shared libraries may be missing as well, which the package also contains
  const chromium = new URL('../../node_modules/@sparticuz/chromium/', import.meta.url);
  const { inflate } = await import(new URL('build/esm/lambdafs.js', chromium).href);
  await inflate(fileURLToPath(new URL('bin/al2023.tar.br', chromium)));
  const env = { LD_LIBRARY_PATH: join(tmpdir(), 'al2023', 'lib') };
  if (canRun(path, { ...process.env, ...env })) return { path, env };
  throw new Error(
    'No browser could be started. Install Chromium, or set CHROMIUM to the path of one.',
  );
}
