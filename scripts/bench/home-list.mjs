// How smoothly the home list scrolls with 1,000 assets on each network, in a browser slowed four times: the share
// of frames that took longer than 50 ms, which is when people see a stutter.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from '@playwright/test';
import { findBrowser } from '../lib/browser.mjs';
import { serveFolder } from '../lib/staticServer.mjs';
import { run } from '../lib/tools.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');

const ASSETS = 1000;
const SLOWDOWN = 4;
const STUTTER_MS = 50;
/** Whatever else the machine does only adds slow frames, so the best round is the true one. */
const ROUNDS = 6;
const DRAGS = 12;

export async function homeList() {
  const folder = process.env.BUILT_APP ?? (await build());
  const devnet = await startDevnet({ port: 0 });
  const app = await serveFolder(folder);
  const browser = await launch();
  try {
    const page = await openWallet(browser, app.url, devnet.url);
    const client = await page.context().newCDPSession(page);
    await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    const shares = [];
    for (let round = 0; round < ROUNDS; round++) {
      const frames = await framesDuring(page, () => scrollDown(client));
      shares.push(frames.filter((ms) => ms > STUTTER_MS).length / frames.length);
    }
    return [
      {
        name: `frames over ${STUTTER_MS} ms while scrolling ${2 * ASSETS} assets, in percent`,
        ratio: 100 * Math.min(...shares),
        goal: 1,
      },
    ];
  } finally {
    await browser.close();
    app.close();
    await devnet.close();
    if (!process.env.BUILT_APP) await rm(folder, { recursive: true });
  }
}

async function build() {
  const folder = await mkdtemp(join(tmpdir(), 'home-list-'));
  const code = await run('node', ['scripts/build.mjs', 'web', folder], { stdio: 'ignore' });
  if (code !== 0) throw new Error('The web app could not be built: see npm run build:web');
  return folder;
}

async function launch() {
  const { path, env } = await findBrowser();
  return chromium.launch({ executablePath: path, env: { ...process.env, ...env } });
}

async function openWallet(browser, app, devnet) {
  const person = { method: 'POST', body: JSON.stringify({ name: 'collector', assets: ASSETS }) };
  const { mnemonic } = await (await fetch(`${devnet}/control/people`, person)).json();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
  await page.addInitScript((url) => {
    globalThis.ZUN_DEVNET = url;
  }, devnet);
  await page.goto(app);
  await page.getByRole('button', { name: 'Import Account' }).click();
  await page.getByLabel('Word 1', { exact: true }).fill(mnemonic);
  await page.getByRole('button', { name: 'Import Account' }).click();
  await page.getByLabel('Create 6-digit PIN').fill('123456');
  await page.getByLabel('Confirm PIN').fill('123456');
  await page.getByRole('button', { name: 'Complete Setup' }).click();
  await page.getByRole('button', { name: /^ZUN, / }).waitFor({ timeout: 120_000 });
  await page.getByLabel('Updating').waitFor({ state: 'detached' });
  await page.waitForTimeout(3000); // what loads after the balance isn't measured
  return page;
}

/** Milliseconds between the frames that the page draws meanwhile. */
async function framesDuring(page, work) {
  await page.evaluate(() => {
    const frames = (globalThis.frames = []);
    let last = performance.now();
    const draw = (now) => {
      frames.push(now - last);
      last = now;
      if (frames === globalThis.frames) requestAnimationFrame(draw);
    };
    requestAnimationFrame(draw);
  });
  await work();
  return page.evaluate(() => globalThis.frames);
}

/** A thumb that pulls the list up by half a screen again and again, as when looking for something. */
async function scrollDown(client) {
  const touch = (type, ...touchPoints) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints });
  for (let drag = 0; drag < DRAGS; drag++) {
    await touch('touchStart', { x: 150, y: 720 });
    for (let y = 720; y >= 220; y -= 40) {
      await touch('touchMove', { x: 150, y });
      await new Promise((resolve) => setTimeout(resolve, 16));
    }
    await touch('touchEnd');
  }
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  const results = await homeList();
  for (const { name, ratio, goal } of results) {
    console.log(`${name}: ${ratio.toFixed(2)} (goal ${goal} or less)`);
  }
  process.exit(results.every(({ ratio, goal }) => ratio <= goal) ? 0 : 1);
}
