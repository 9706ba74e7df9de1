// The time to the wallet's first screen, relative to an empty app with the same libraries (tests/bareApp), and the
// size of the JavaScript that is loaded for it. With four times CPU throttling.
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { isTrial, median, report, rounds } from '../lib/benchmarks.mjs';
import { findBrowser } from '../lib/browser.mjs';
import { serveFolder } from '../lib/staticServer.mjs';
import { root, run } from '../lib/tools.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');

const ROUNDS = rounds(11);
const SLOWDOWN = 4;

async function startup() {
  const scratch = await mkdtemp(join(tmpdir(), 'startup-'));
  const wallet = process.env.BUILT_APP ?? join(scratch, 'wallet');
  const bare = join(scratch, 'bare');
  if (!process.env.BUILT_APP) await build(['scripts/build.mjs', 'web', wallet]);
  // The same options as the wallet's own build, but all libraries are loaded at once, as is Expo's default
  if (isTrial) await writePage(bare);
  else await build(['scripts/build.mjs', 'web', bare], { BUILD_APP: join(root, 'tests/bareApp') });

  const { path, env } = await findBrowser();
  const browser = await chromium.launch({ executablePath: path, env: { ...process.env, ...env } });
  const [devnet, walletApp, bareApp] = [
    await startDevnet({ port: 0 }),
    await serveFolder(wallet),
    await serveFolder(bare),
  ];
  try {
    const times = { wallet: [], bare: [] };
    let code = 0;
    for (let round = 0; round < ROUNDS; round++) {
      const first = await open(browser, walletApp.url, 'Welcome to', devnet.url);
      times.wallet.push(first.ms);
      code = first.code;
      times.bare.push((await open(browser, bareApp.url, 'Empty', devnet.url)).ms);
    }
    return [
      {
        name: 'time to the first screen / to that of a bare app',
        value: median(times.wallet) / median(times.bare),
        goal: 1.5,
      },
      { name: 'JavaScript before the first screen, in MB', value: code / 1e6, goal: 2 },
    ];
  } finally {
    await browser.close();
    walletApp.close();
    bareApp.close();
    await devnet.close();
    await rm(scratch, { recursive: true });
  }
}

/** Replaces the bare app in a trial, as its build takes over a minute. */
async function writePage(folder) {
  await mkdir(folder);
  await writeFile(join(folder, 'index.html'), '<h1>Empty</h1>');
}

async function build(args, env) {
  if ((await run('node', args, { stdio: 'ignore', env })) !== 0) {
    throw new Error('An app could not be built: see npm run build:web');
  }
}

/** Opens a page without a cache, and waits until its heading is shown. */
async function open(browser, url, heading, devnet) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  let code = 0;
  const counted = [];
  page.on('response', (response) => {
    if (response.url().endsWith('.js')) {
      const ignoreIncomplete = () => {}; // incomplete when the page closes, so not needed for the first screen
      counted.push(response.body().then(({ length }) => (code += length), ignoreIncomplete));
    }
  });
  await page.addInitScript((address) => {
    globalThis.ZUN_DEVNET = address;
  }, devnet);
  await page.addInitScript((text) => {
    const look = () => {
      const titles = [...document.querySelectorAll('h1, [role=heading]')];
      if (titles.some((title) => title.textContent.startsWith(text))) {
        globalThis.firstScreenAt = performance.now();
      } else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  }, heading);
  const client = await context.newCDPSession(page);
  await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  await page.goto(url);
  await page.waitForFunction(() => globalThis.firstScreenAt, undefined, { timeout: 60_000 });
  await Promise.all(counted);
  const ms = await page.evaluate(() => globalThis.firstScreenAt);
  await context.close();
  return { ms, code };
}

report(await startup());
