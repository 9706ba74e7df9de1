import { type Page } from '@playwright/test';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { waitForStoredBalance } from '../support/storeAccounts.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const chip = (page: Page) => page.getByRole('button', { name: /^Account selector/ });
const amount = (page: Page) => page.getByText(/^[\d,.]+ ZUN$/).first();

test('after a restart without a network the wallet shows the last known values, and then also the logos', async ({
  page,
  devnet,
}) => {
  await importWallet(page, people.alice.mnemonic);
  const value = page.getByText(/^\$\d+\.\d\d$/).first();
  await waitForStoredBalance(page);
  await expect(value).not.toHaveText('$0.00');
  const knownValue = await value.textContent();
  await chip(page).click();
  const knownAmount = await amount(page).textContent();

  await page.route(`${devnet.url}/**`, (route) => route.abort());
  await page.reload();
  await typePin(page);

  await expect(value).toHaveText(knownValue!);
  await chip(page).click();
  await expect(amount(page)).toHaveText(knownAmount!);

  // A tap on the amount chooses the account like one beside it
  const { x, y } = (await amount(page).boundingBox())!;
  await page.mouse.click(x + 5, y + 5);
  await expect(page.getByRole('heading', { name: 'Select Account' })).toBeHidden();

  const logo = page.locator('img[src$="/marks/usdc"]').first();
  await expect(logo).toBeHidden();
  await page.unroute(`${devnet.url}/**`);
  await page.getByRole('button', { name: 'Receive' }).first().click(); // sends a request
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(logo).toBeVisible();
});

test('the account list is modal for screen readers, and opens again after a tap outside', async ({
  page,
}) => {
  await importWallet(page, people.alice.mnemonic);
  // A second tap in the same place could count as part of a double tap
  for (const x of [50, 250]) {
    await chip(page).press('Enter');
    await expect(page.getByRole('heading', { name: 'Select Account' })).toBeFocused();
    await expect(page.getByRole('tab')).toHaveCount(0); // hidden from screen readers and the keyboard
    // The only one: screen readers would touch the middle of the area outside, where the list lies
    await page.getByRole('button', { name: 'Close' }).click({ trial: true });
    await page.mouse.click(x, 50);
    await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
  }
  await expect(chip(page)).toBeFocused();
});
