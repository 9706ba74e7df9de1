import { createServer } from 'node:net';

/** A port must be free on all of these addresses, because localhost may resolve to any of them. */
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

/** Returns this port or the next free one. */
export async function findFreePort(port) {
  while (!(await isFree(port))) port += 1;
  return port;
}
