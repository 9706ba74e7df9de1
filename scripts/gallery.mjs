// npm run gallery: a page with every shared component in all variants, states and themes.
import { join } from 'node:path';
import { serveFolder } from './lib/staticServer.mjs';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';
import { finishPage } from './lib/webPage.mjs';

const folder = join(root, 'dist-gallery');

await ensureInstalled();
console.log('Building the gallery…');
const code = await run('expo', ['export', '-p', 'web', '--output-dir', folder], {
  cwd: join(root, 'tests/gallery'),
  env: { CI: '1' },
});
if (code !== 0) fail('The gallery could not be built; the lines above say why.');
finishPage(folder);
const { url } = await serveFolder(folder, Number(process.env.GALLERY_PORT ?? 8105));
console.log(`The gallery is at ${url}   (?theme=dark or ?section=Buttons shows a part of it)`);
