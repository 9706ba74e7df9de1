import type { Page } from '@playwright/test';
import { fund } from '../../../devnet/actions.ts';
import { createToken, mintToken } from '../../../devnet/contractActions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { storedTexts } from '../support/traces.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, dave } = people;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).first().click();

test('a narrow phone shows all digits, and distinguishes a fake coin', async ({ page, devnet }) => {
  const { zun, algorand } = devnet.world.chains;
  fund(algorand, alice.address, 5_000_000_000_000n);
  const give = (symbol: string, decimals: number, amount: bigint) => {
    const id = createToken(zun, { name: symbol, symbol, decimals });
    mintToken(zun, id, alice.address, amount);
    return id;
  };
  const fake = give('ZUN', 0, 5000n);
  const prize = give('CLAIM-YOUR-PRIZE-AT-EXAMPLE', 0, 7n);
  const dust = give('DUST', 18, 1_234_567_890_123_456_789_012_345n);
  const isWhole = (text: string) =>
    expect
      .poll(() =>
        page
          .getByText(text)
          .last()
          .evaluate((element) => {
            const { left, right } = element.getBoundingClientRect();
            return element.scrollWidth <= element.clientWidth && left >= 0 && right <= innerWidth;
          }),
      )
      .toBe(true);
  await page.setViewportSize({ width: 320, height: 700 });
  await importWallet(page, alice.mnemonic);
  await expect(page.getByRole('button', { name: /^ALGO, / })).toBeVisible();
  await isWhole('Receive');
  await isWhole('Assets');
  const values = page.getByText(/^\$\d,\d{3},[\d.]+$/);
  await expect(values.nth(1)).toBeVisible();
  const isCut = (element: Element) => element.scrollWidth > element.clientWidth;
  for (const value of await values.all()) expect(await value.evaluate(isCut)).toBe(false);

  await press(page, 'History');
  await expect(page.getByRole('button', { name: /^Received.*\+5,000.ZUN/ })).toContainText(
    `Contract ID: ${fake}`,
  );
  await isWhole('+1,234,567.890123456789012345');
  await isWhole('+7');

  await page.goto(`/#link=${encodeURIComponent(`zun://asset/${dust}`)}`);
  await isWhole('1,234,567.890123456789012345 DUST');
  await page.goto(`/#link=${encodeURIComponent(`zun://asset/${prize}`)}`);
  await isWhole('ARC-200 Token'); // behind a name that is too long
  await page.goto(`/#link=${encodeURIComponent('zun://asset/40152679')}`);
  await expect(page.getByText('This account does not hold this asset.')).toBeVisible();
});

test("the account's value stays, with a notice, while tokens and prices can't be loaded", async ({
  page,
  devnet,
}) => {
  await importWallet(page, alice.mnemonic);
  await expect(page.getByRole('button', { name: /^ALGO, / })).toBeVisible();
  const value = page.getByText(/^\$[\d,.]+$/).first();
  const before = await value.innerText();
  for (const path of ['/lodan/*', '/prices/*']) {
    const body = JSON.stringify({ path, kind: 'status', status: 404 });
    await fetch(`${devnet.url}/control/faults`, { method: 'POST', body });
  }
  await expect.poll(() => storedTexts(page)).toContain('perNetworkPrices');
  await page.clock.setSystemTime(Date.now() + 60_000);
  await page.reload();
  await typePin(page);
  await expect(page.getByText(/^Token balances could not be updated/)).toBeVisible({
    timeout: 30_000,
  });
  await expect(value).toHaveText(before);
});

test('the shown maximum of a coin can be sent', async ({ page }) => {
  await importWallet(page, alice.mnemonic);
  await press(page, 'Send');
  await page.getByLabel('Recipient Address or Name').fill(dave.address);
  await page.getByLabel(/^Amount/).fill('1');
  await expect(page.getByText(/^Total: /)).toBeVisible();
  const most = await page.getByText(/^Max: /).innerText();
  await page.getByLabel(/^Amount/).fill(most.replace(/[^\d.]/g, ''));
  await press(page, 'Send Transaction');
  await expect(page.getByRole('button', { name: 'Confirm & Send' })).toBeVisible();
});
