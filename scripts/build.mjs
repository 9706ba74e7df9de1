// npm run build:web, and the phone bundles that CI checks: node scripts/build.mjs web|android|ios [folder]
import { ensureInstalled, fail, run } from './lib/tools.mjs';

const [platform = 'web', folder = platform === 'web' ? 'dist' : `dist-${platform}`] =
  process.argv.slice(2);

await ensureInstalled();
console.log(`Building the ${platform} app into ${folder}/ …`);
const code = await run('expo', ['export', '-p', platform, '--output-dir', folder], {
  env: { CI: '1' },
});
if (code !== 0) fail(`The ${platform} build failed; the lines above say where.`);
console.log(`Done: ${folder}/`);
