import { type Page, test as base, expect } from '@playwright/test';
import { type Devnet, startDevnet } from '../../devnet/devnet.ts';

export { expect };

/** Every journey has its own outside world, and its page talks to that one. */
export const test = base.extend<{ devnet: Devnet }>({
  // eslint-disable-next-line no-empty-pattern
  devnet: async ({}, use) => {
    const devnet = await startDevnet({ port: 0 });
    await use(devnet);
    await devnet.close();
  },
  page: async ({ page, devnet }, use) => {
    await page.addInitScript((url) => {
      globalThis.ZUN_DEVNET = url;
    }, devnet.url);
    await use(page);
  },
});

export const pin = '123456';

export async function typePin(page: Page, digits = pin) {
  for (const digit of digits) {
    await page.getByRole('button', { name: digit, exact: true }).click();
  }
}
