// npm run gallery: builds and serves a page with all shared components in all variants and themes.
import { join } from 'node:path';
import { isUpToDate } from './lib/build.mjs';
import { isFree } from './lib/ports.mjs';
import { serveFolder } from './lib/staticServer.mjs';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';
import { finishPage } from './lib/webPage.mjs';

const folder = join(root, 'dist-gallery');
const port = Number(process.env.GALLERY_PORT ?? 8105);

await ensureInstalled();
if (!(await isFree(port))) fail(`Port ${port} is taken: choose another with GALLERY_PORT=…`);
if (!isUpToDate('dist-gallery/index.html', 'tests/gallery')) {
  console.log('Building the gallery…');
  const startedAt = new Date();
  const code = await run('expo', ['export', '-p', 'web', '--output-dir', folder], {
    cwd: join(root, 'tests/gallery'),
    env: { CI: '1' },
  });
  if (code !== 0) fail('The gallery could not be built; the lines above say why.');
  finishPage(folder, startedAt);
}
const { url } = await serveFolder(folder, port);
console.log(`The gallery is at ${url}   (?theme=dark or ?section=Buttons shows a part of it)`);
