/*
 * Answers HTTP requests with the files of one folder. A path that names no file there gets
 * index.html, so that a route of a single-page app can be opened directly. The path is decoded and
 * normalized before it is looked up. The caller gets the address once the server listens, or a
 * rejection if it can't.
 */
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join, normalize } from 'node:path';

const types = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css',
  '.json': 'application/json',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
};

/** Serves a built web app on localhost. Unknown paths return its index.html. */
export function serveFolder(folder, port = 0) {
  const server = createServer((request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url, 'http://localhost').pathname));
    const wanted = join(folder, path);
    // The folder must be given in normalized form: join turns "./dist" into "dist", the prefix
    // would not match, and each request would get index.html.
    const found = wanted.startsWith(folder) && existsSync(wanted) && statSync(wanted).isFile();
    const file = found ? wanted : join(folder, 'index.html');
    response.setHeader('content-type', types[extname(file)] ?? 'application/octet-stream');
    // The page itself gets no cache header, neither by name nor as the fallback, so a new build
    // shows up on reload.
    if (found && path !== '/index.html') {
      response.setHeader('cache-control', 'public, max-age=31536000, immutable');
    }
    createReadStream(file).pipe(response);
  });
  return new Promise((resolve, reject) => {
    server.on('error', reject);
    // Port 0 lets the system choose a free port, so the real one is read from the server.
    server.listen(port, '127.0.0.1', () =>
      resolve({ url: `http://localhost:${server.address().port}`, close: () => server.close() }),
    );
  });
}
