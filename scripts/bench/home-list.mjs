// How smoothly the home list scrolls with 1,000 assets on each network, with four times CPU throttling: the share of
// frames over 50 ms, which people notice.
import { chromium } from '@playwright/test';
import { report, rounds } from '../lib/benchmarks.mjs';
import {
  ASSETS,
  PHONE,
  connectDevnet,
  createCollector,
  importWallet,
  launchOptions,
  serveApp,
} from '../lib/collector.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');

const SLOWDOWN = 4;
const STUTTER_MS = 50;
/** The best round counts, as other processes on the machine can only add slow frames. */
const ROUNDS = rounds(6);
const DRAGS = 12;

async function homeList() {
  const devnet = await startDevnet({ port: 0 });
  const app = await serveApp();
  const browser = await chromium.launch(await launchOptions());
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
        value: 100 * Math.min(...shares),
        goal: 1,
      },
    ];
  } finally {
    await browser.close();
    await app.close();
    await devnet.close();
  }
}

async function openWallet(browser, app, devnet) {
  const { mnemonic } = await createCollector(devnet);
  const page = await browser.newPage(PHONE);
  await connectDevnet(page, devnet);
  await page.goto(app);
  await importWallet(page, mnemonic);
  await page.getByRole('button', { name: /^ZUN, / }).waitFor({ timeout: 120_000 });
  await page.getByLabel('Updating').waitFor({ state: 'detached', timeout: 120_000 });
  await page.waitForTimeout(3000); // what loads after the balance isn't measured
  return page;
}

/** Returns the duration of each frame during the work, in milliseconds. */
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

/** Scrolls by half a screen again and again, like somebody who looks for an asset. */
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

report(await homeList());
