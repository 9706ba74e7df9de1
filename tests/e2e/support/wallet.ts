import { type Page, test as base, expect } from '@playwright/test';
import { type Devnet, startDevnet } from '../../../devnet/devnet.ts';

export { expect };

/** Each test has its own devnet. */
export const test = base.extend<{ devnet: Devnet }>({
  // eslint-disable-next-line no-empty-pattern
  devnet: async ({}, provide) => {
    const devnet = await startDevnet({ port: 0 });
    await provide(devnet);
    await devnet.close();
  },
  page: async ({ page, devnet }, provide) => {
    await page.addInitScript((url) => {
      globalThis.ZUN_DEVNET = url;
    }, devnet.url);
    await provide(page);
    await endRoutes(page);
  },
});

/** Must be called before the page is closed. Otherwise a request that a test's route still handles fails the test. */
export const endRoutes = (page: Page) => page.unrouteAll({ behavior: 'ignoreErrors' });

export const pin = '123456';

export async function typePin(page: Page, digits = pin) {
  for (const digit of digits) {
    await page.getByRole('button', { name: digit, exact: true }).click();
  }
}

/** The last step for a new user. Ends on the home screen. */
export async function setUpPin(page: Page, digits = pin) {
  await page.getByLabel('Create 6-digit PIN').fill(digits);
  await page.getByLabel('Confirm PIN').fill(digits);
  await page.getByRole('button', { name: 'Complete Setup' }).click();
  await expect(page.getByRole('tab', { name: /Home|Signer/ })).toBeVisible();
}

/** Creates a wallet with a recovery phrase. Ends on the home screen. */
export async function importWallet(page: Page, mnemonic: string, digits = pin) {
  await page.goto('/');
  await page.getByRole('button', { name: 'Import Account' }).click();
  await page.getByLabel('Word 1', { exact: true }).fill(mnemonic);
  await page.getByRole('button', { name: 'Import Account' }).click();
  await setUpPin(page, digits);
}

/** Adds another account to the wallet, from the home screen. The first one stays active. */
export async function addAccount(page: Page, mnemonic: string) {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await page.getByRole('button', { name: /^Account selector/ }).click();
  await press('Add account');
  await press('Import Account');
  await page.getByLabel('Word 1', { exact: true }).fill(mnemonic);
  await press('Import Account');
  await press('OK');
  await page.getByRole('tab', { name: 'Home' }).click();
}
