// Serves the built web app in dist/.
import { join } from 'node:path';
import { serveFolder } from './lib/staticServer.mjs';
import { root } from './lib/tools.mjs';

const { url } = await serveFolder(join(root, 'dist'), Number(process.env.APP_PORT ?? 8104));
console.log(`The built app is at ${url}`);
