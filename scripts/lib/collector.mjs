// Shared by the benchmarks that measure the built app with an account of many assets.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { isTrial } from './benchmarks.mjs';
import { findBrowser } from './browser.mjs';
import { serveFolder } from './staticServer.mjs';
import { run } from './tools.mjs';

/** On each network. */
export const ASSETS = isTrial ? 20 : 1000;
/**
 * Six digits, as importWallet fills it into the field labelled "Create 6-digit PIN" and again to
 * confirm it.
 */
export const PIN = '123456';
export const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true };

/** Serves the app that `npm run bench` has built, or builds one. */
export async function serveApp() {
  // A folder given in BUILT_APP is served as it is and stays in place after close. One built here
  // is temporary, so close also deletes it.
  if (process.env.BUILT_APP) return serveFolder(process.env.BUILT_APP);
  const folder = await mkdtemp(join(tmpdir(), 'measured-app-'));
  const code = await run('node', ['scripts/build.mjs', 'web', folder], { stdio: 'ignore' });
  if (code !== 0) throw new Error('The web app could not be built: see npm run build:web');
  const { url, close } = await serveFolder(folder);
  return { url, close: () => Promise.all([close(), rm(folder, { recursive: true })]) };
}

export async function launchOptions() {
  const { path, env } = await findBrowser();
  // Playwright passes only these variables to the browser once env is given, so those of this
  // process are included. The ones from findBrowser come last and win.
  return { executablePath: path, env: { ...process.env, ...env } };
}

export async function createCollector(devnet) {
  const person = { method: 'POST', body: JSON.stringify({ name: 'collector', assets: ASSETS }) };
  return (await fetch(`${devnet}/control/people`, person)).json();
}

/**
 * Must be called before the page is opened, because an init script runs on navigation, ahead of
 * the page's own scripts. The inner function runs in the browser and can't see devnet, so the
 * address is handed over as an argument.
 */
export const connectDevnet = (page, devnet) =>
  page.addInitScript((url) => {
    globalThis.ZUN_DEVNET = url;
  }, devnet);

/** From the first-run screen to the home screen. */
export async function importWallet(page, mnemonic) {
  await page.getByRole('button', { name: 'Import Account' }).click();
  // The whole phrase goes into the first word's field. Without exact, the label would also match
  // "Word 10" or "Word 12".
  await page.getByLabel('Word 1', { exact: true }).fill(mnemonic);
  await page.getByRole('button', { name: 'Import Account' }).click();
  await page.getByLabel('Create 6-digit PIN').fill(PIN);
  await page.getByLabel('Confirm PIN').fill(PIN);
  await page.getByRole('button', { name: 'Complete Setup' }).click();
}
