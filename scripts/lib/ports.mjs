import { createServer } from 'node:net';

/** A server on one of these addresses keeps the others from being reached under the name localhost. */
const ADDRESSES = ['127.0.0.1', '::1', '::'];

const canListen = (port, host) =>
  new Promise((resolve) => {
    const server = createServer();
    server.once('error', ({ code }) => resolve(code !== 'EADDRINUSE'));
    server.listen({ port, host }, () => server.close(() => resolve(true)));
  });

export async function isFree(port) {
  for (const host of ADDRESSES) if (!(await canListen(port, host))) return false;
  return true;
}

/** This port, or the next one that nobody uses. */
export async function freePort(port) {
  while (!(await isFree(port))) port += 1;
  return port;
}
