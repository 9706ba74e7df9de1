import type { Page } from '@playwright/test';
import { people } from '../../devnet/seed/inhabitants.ts';
import { lock } from './support/reactInternals.ts';
import { expect, importWallet, test, typePin } from './support/wallet.ts';

const button = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const press = (page: Page, name: string) => button(page, name).click();

async function pressTwice(page: Page, name: string) {
  await button(page, name).click({ trial: true }); // waits until it no longer moves
  const { x, y, width, height } = (await button(page, name).boundingBox())!;
  await page.mouse.dblclick(x + width / 2, y + height / 2);
}

test('the second tap of a double tap does not press a button that the first one opened', async ({
  page,
}) => {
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

test('a double tap that closes the action menu does not press what was below it', async ({
  page,
}) => {
  await importWallet(page, people.alice.mnemonic);
  const row = (await page.getByRole('button', { name: /^ALGO, / }).boundingBox())!;
  await press(page, 'Open menu');
  await expect(button(page, 'Close menu')).toBeVisible();
  await page.mouse.dblclick(row.x + 20, row.y + row.height / 2, { delay: 50 });
  await expect(button(page, 'Open menu')).toBeVisible();
  await press(page, 'Add asset'); // only the home screen has it
});

test.describe('with animations', () => {
  test.use({ contextOptions: { reducedMotion: 'no-preference' } });

  test('a sheet opens again 400 ms after it was closed', async ({ page }) => {
    await page.clock.install();
    await importWallet(page, people.alice.mnemonic);
    const selector = page.getByRole('button', { name: /^Account selector/ });
    const { x, y, width, height } = (await selector.boundingBox())!;
    const tap = () => page.mouse.click(x + width / 2, y + height / 2);
    await tap();
    await button(page, 'Close').click({ trial: true }); // waits until it no longer moves
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 10_000);
    await press(page, 'Close');
    await page.clock.runFor(400);
    await tap();
    await page.clock.runFor(2000);
    await expect(button(page, 'Close')).toBeVisible();
  });
});
