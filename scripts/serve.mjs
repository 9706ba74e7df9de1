// Serves the built web app in dist/ on a free port.
import { join } from 'node:path';
import { serveFolder } from './lib/staticServer.mjs';
import { root } from './lib/tools.mjs';

const { url } = await serveFolder(join(root, 'dist'));
console.log(`The built app is at ${url}`);
