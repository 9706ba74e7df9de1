// npm run build:web, and the phones' bundles, which CI tests: node scripts/build.mjs web|android|ios [folder]
import { readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { ensureInstalled, fail, devnetSettings, root, run } from './lib/tools.mjs';
import { finishBundle } from './lib/phoneBundle.mjs';
import { finishPage } from './lib/webPage.mjs';

const [platform = 'web', folder = platform === 'web' ? 'dist' : `dist-${platform}`] =
  process.argv.slice(2);

await ensureInstalled();
const startedAt = new Date();
console.log(`Building the ${platform} app into ${folder}/ …`);
const output = resolve(root, folder);
// Phones run bytecode, but `tests/phoneBundle` runs the JavaScript that it is compiled from
const options = platform === 'web' ? [] : ['--no-bytecode', '--no-minify'];
const code = await run('expo', ['export', '-p', platform, ...options, '--output-dir', output], {
  cwd: process.env.BUILD_APP, // the benchmarks also build another app with this script
  env: {
    ...devnetSettings(),
    CI: '1',
    // Tree shaking removes a quarter of the code that a browser would load first
    ...(platform === 'web' && {
      EXPO_UNSTABLE_METRO_OPTIMIZE_GRAPH: '1',
      EXPO_UNSTABLE_TREE_SHAKING: '1',
    }),
  },
});
if (code !== 0) fail(`The ${platform} build failed; the lines above say where.`);

/** A curve that the app doesn't need, and whose setup blocks a phone for over a second (see `metro.config.js`). */
const UNWANTED = 'BLS12381';
const files = readdirSync(output, { recursive: true }).filter((file) => file.endsWith('.js'));
for (const file of files) {
  if (readFileSync(join(output, file)).includes(UNWANTED))
    fail(`${file} contains ${UNWANTED} again: check which package imports it`);
}

if (platform !== 'web') await finishBundle(output, platform, startedAt);
if (platform === 'web' && !process.env.BUILD_APP) finishPage(output, startedAt);
console.log(`Done: ${folder}/`);
