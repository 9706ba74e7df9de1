// npm run bench: figures as ratios, each measured side by side with its yardstick in one run.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { ensureInstalled, root, run } from './lib/tools.mjs';

await ensureInstalled();
const folder = join(root, 'scripts/bench');
let failures = 0;
for (const file of readdirSync(folder)
  .filter((name) => /\.(mjs|ts)$/.test(name))
  .sort()) {
  if (file.startsWith('_')) continue;
  failures += (await run('node', [join('scripts/bench', file)])) === 0 ? 0 : 1;
}
process.exit(failures === 0 ? 0 : 1);
