// The longest task on the main thread while the home screen loads 1,000 assets on each network, with four times CPU
// throttling. Includes layout and garbage collection. Startup is measured in startup.mjs, so the assets are held back
// until the app has started.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { median, report, rounds } from '../lib/benchmarks.mjs';
import {
  ASSETS,
  PHONE,
  PIN,
  connectDevnet,
  createCollector,
  importWallet,
  launchOptions,
  serveApp,
} from '../lib/collector.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');

const SLOWDOWN = 4;
const ROUNDS = rounds(5);
const STORED_BALANCES = '@zun_wallet_multi_network_balance_cache';

async function homeLoad() {
  const app = await serveApp();
  const longest = { 'for the first time': [], 'after a restart': [] };
  try {
    for (let round = 0; round < ROUNDS; round++) {
      const devnet = await startDevnet({ port: 0 });
      const profile = await mkdtemp(join(tmpdir(), 'home-load-'));
      try {
        const session = { app: app.url, devnet, profile };
        longest['for the first time'].push(await inBrowser(session, firstLoad));
        longest['after a restart'].push(await inBrowser(session, restart));
      } finally {
        await devnet.close();
        await rm(profile, { recursive: true });
      }
    }
  } finally {
    await app.close();
  }
  return Object.entries(longest).map(([when, times]) => ({
    name: `longest task while ${2 * ASSETS} assets load ${when}, in ms (median of ${times.map(Math.round).join(', ')})`,
    value: median(times),
    goal: 50,
  }));
}

/** Each start gets a new browser, as one that has run the app before has a warm cache. */
async function inBrowser(session, work) {
  const options = { ...(await launchOptions()), ...PHONE };
  const context = await chromium.launchPersistentContext(session.profile, options);
  try {
    const [page] = context.pages();
    await connectDevnet(page, session.devnet.url);
    await page.addInitScript(delayAccounts);
    return await work(page, session);
  } finally {
    await context.close();
  }
}

async function firstLoad(page, { app, devnet }) {
  const { mnemonic } = await createCollector(devnet.url);
  await page.goto(app);
  await importWallet(page, mnemonic);
  await page.getByLabel('Loading assets...').waitFor();
  return longestTask(page);
}

/** First shows the stored balance, and then a new one with other prices. */
async function restart(page, { app, devnet }) {
  for (const tokens of Object.values(devnet.world.tokens)) {
    for (const token of tokens.values()) token.price &&= token.price * 1.5;
  }
  await page.addInitScript(delayStoredValue, STORED_BALANCES);
  await page.addInitScript(() => {
    const now = Date.now;
    Date.now = () => now() + 60_000; // otherwise the stored balance would be recent enough
  });
  await page.goto(app);
  await page.getByRole('button', { name: PIN[0], exact: true }).waitFor();
  await page.keyboard.type(PIN, { delay: 50 });
  await page.getByRole('tab', { name: 'Home' }).waitFor();
  return longestTask(page);
}

/** Runs in the page. Delays requests for accounts until `release` is called. */
function delayAccounts() {
  globalThis.released = new Promise((resolve) => (globalThis.release = resolve));
  const { fetch } = globalThis;
  globalThis.fetch = (url, options) =>
    /\/accounts?\//.test(url)
      ? globalThis.released.then(() => fetch(url, options))
      : fetch(url, options);
}

/** Runs in the page. Delays reading the stored value of the key until `release` is called. */
function delayStoredValue(key) {
  const { get } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.get = function (wanted) {
    const { transaction } = this;
    const { oncomplete } = transaction;
    if (wanted === key) transaction.oncomplete = () => globalThis.released.then(oncomplete);
    return get.call(this, wanted);
  };
}

/** The longest task in ms, from the release of the assets until they are shown and stored. */
async function longestTask(page) {
  const browser = page.context().browser();
  const client = await page.context().newCDPSession(page);
  // Not with Playwright's own waiting, which polls the page and would be measured too
  const exists = async (selector) => {
    const expression = `document.querySelector('${selector}') !== null`;
    return (await client.send('Runtime.evaluate', { expression })).result.value;
  };
  const isLoaded = async () =>
    (await exists('[aria-label^="ZUN, "]')) && !(await exists('[aria-label="Updating"]'));

  await sleep(2000);
  if (await exists('[aria-label^="ZUN, "]')) throw new Error('The assets were not held back');
  await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const categories = ['disabled-by-default-devtools.timeline', 'blink.user_timing'];
  await browser.startTracing(page, { categories });
  await client.send('Runtime.evaluate', { expression: `performance.mark('release'); release()` });
  for (const end = Date.now() + 120_000; !(await isLoaded()); await sleep(250)) {
    if (Date.now() > end) throw new Error('The assets did not load');
  }
  await sleep(3000); // the history is read and the balance is stored

  const { traceEvents } = JSON.parse(await browser.stopTracing());
  const { pid, tid, ts } = traceEvents.find(({ name }) => name === 'release');
  const tasks = traceEvents.filter(
    (event) =>
      event.name === 'RunTask' &&
      event.pid === pid &&
      event.tid === tid &&
      event.ts + event.dur > ts,
  );
  return tasks.reduce((longest, { dur }) => Math.max(longest, dur), 0) / 1000;
}

report(await homeLoad());
