import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { tmpdir } from 'node:os';

const runs = (path, env = process.env) => {
  try {
    execFileSync(path, ['--version'], { env, stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
};

/** The user's own browser first; a machine without one gets the binary that a package brings. */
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
  if (runs(path)) return { path, env: {} };
  // A bare machine lacks shared libraries that the package also carries
  const { inflate } = await import(
    new URL('../../node_modules/@sparticuz/chromium/build/esm/lambdafs.js', import.meta.url).href
  );
  const bin = new URL('../../node_modules/@sparticuz/chromium/bin/', import.meta.url).pathname;
  await inflate(join(bin, 'al2023.tar.br'));
  const env = { LD_LIBRARY_PATH: join(tmpdir(), 'al2023', 'lib') };
  if (runs(path, { ...process.env, ...env })) return { path, env };
  throw new Error(
    'No browser could be started. Install Chromium, or set CHROMIUM to the path of one.',
  );
}
