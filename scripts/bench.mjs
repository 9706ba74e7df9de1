// npm run bench: each benchmark measures the app and a baseline in the same run, and prints the ratio.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

await ensureInstalled();
console.log('Building the app that is measured…');
const built = join(root, 'dist');
if ((await run('node', ['scripts/build.mjs', 'web', built], { stdio: 'ignore' })) !== 0) {
  fail('The web app could not be built: see npm run build:web');
}

const folder = join(root, 'scripts/bench');
let failures = 0;
for (const file of readdirSync(folder)
  .filter((name) => /\.(mjs|ts)$/.test(name))
  .sort()) {
  failures +=
    (await run('node', [join('scripts/bench', file)], { env: { BUILT_APP: built } })) === 0 ? 0 : 1;
}
process.exit(failures === 0 ? 0 : 1);
