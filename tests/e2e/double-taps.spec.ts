import type { Page } from '@playwright/test';
import { people } from '../../devnet/seed/inhabitants.ts';
import { lock } from './support/insides.ts';
import { expect, importWallet, test, typePin } from './support/wallet.ts';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const press = (page: Page, name: string) => button(page, name).click();

async function pressTwice(page: Page, name: string) {
  await button(page, name).click({ trial: true }); // it has come to rest, and takes taps
  const { x, y, width, height } = (await button(page, name).boundingBox())!;
  await page.mouse.dblclick(x + width / 2, y + height / 2);
}

test('a double tap presses nothing of what it opens', async ({ page }) => {
  await importWallet(page, people.alice.mnemonic);
  await lock(page);
  for (let i = 0; i < 3; i++) {
    await typePin(page, '000000');
    await press(page, 'OK');
  }
  await press(page, 'Reset Application');
  await pressTwice(page, 'Reset');
  await press(page, 'Cancel');
  await typePin(page);
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
});
