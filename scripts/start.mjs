// npm start: starts the devnet and the app, which reloads when a file is saved.
import { findFreePort } from './lib/ports.mjs';
import { ensureInstalled, fail, devnetSettings, root, start, onParentExit } from './lib/tools.mjs';

await ensureInstalled();

/**
 * These are the first ports to try: if 8081 is taken, the app may get 8082. Everything below must
 * therefore use the two constants, and the devnet's port is passed to both children.
 */
const appPort = await findFreePort(Number(process.env.APP_PORT ?? 8081));
const devnetPort = await findFreePort(Number(process.env.PORT ?? 4600));

const children = [];
let stopping = false;
/**
 * The flag is set before the children are killed, so that their exits are not reported as failures
 * and a second signal does nothing.
 */
function stop(code) {
  if (stopping) return;
  stopping = true;
  for (const child of children) child.kill();
  process.exit(code);
}
process.on('SIGINT', () => stop(0));
process.on('SIGTERM', () => stop(0));
onParentExit(() => stop(0));

function addChild(what, child) {
  children.push(child);
  // Neither child is of use alone, so the end of one stops the other and gives exit code 1.
  child.on('exit', (code) => {
    if (stopping) return;
    console.error(`\n${what} stopped (exit code ${code}); see the lines above.`);
    stop(1);
  });
}

/**
 * A refused connection and an error status both count as "not yet", and are tried again after 200
 * ms. The time limit is checked between requests, so one that is still pending is not cut off.
 */
async function waitForUrl(url, seconds, what) {
  for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
    if (
      await fetch(url).then(
        (r) => r.ok,
        () => false,
      )
    )
      return;
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
  fail(`${what} did not answer at ${url} within ${seconds} seconds.`);
}

console.log('Starting the devnet: two local blockchains with money in them…');
addChild('The devnet', start('node', ['devnet/main.ts'], { env: { PORT: String(devnetPort) } }));
await waitForUrl(`http://localhost:${devnetPort}/`, 30, 'The devnet');

console.log('Starting the app (the first build takes up to a minute)…');
// Without standard input, Expo doesn't read keys from the terminal that the two children share.
addChild(
  'The app server',
  start('expo', ['start', '--port', String(appPort), '--localhost'], {
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...devnetSettings(devnetPort), BROWSER: 'none' },
  }),
);
await waitForUrl(`http://localhost:${appPort}/status`, 120, 'The app server');
await waitForUrl(`http://localhost:${appPort}/`, 120, 'The app');

// The first request builds the bundle. Done here, nobody has to wait for it with an empty page
const page = await (await fetch(`http://localhost:${appPort}/`)).text();
for (const [, script] of page.matchAll(/<script[^>]* src="(\/[^"]+)"/g)) {
  // The address comes from an HTML attribute, where an ampersand is written as an entity. It has
  // to be turned back, or the query's parameters would have wrong names.
  await waitForUrl(
    `http://localhost:${appPort}${script.replaceAll('&amp;', '&')}`,
    600,
    'The bundler',
  );
}

console.log(`
  Zun Wallet runs at   http://localhost:${appPort}
  The devnet runs at   http://localhost:${devnetPort}
  Project folder       ${root}
  Save a file and the app reloads. Ctrl+C stops both.
`);
