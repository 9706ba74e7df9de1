import type { Page } from '@playwright/test';
import { approveToken, createToken, mintToken } from '../../../devnet/contractActions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { expect, importWallet, test } from '../support/wallet.ts';

const { alice, bob } = people;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true }).last().click();

/** Including what screen readers say. */
async function expectOnlyQuoted(page: Page, symbol: string) {
  await expect(page.getByText(`“${symbol}”`).filter({ visible: true }).first()).toBeVisible();
  const texts = await page.evaluate(() => [
    document.body.innerText,
    ...Array.from(document.querySelectorAll('[aria-label]'), (node) => node.ariaLabel ?? ''),
  ]);
  expect(texts.filter((text) => text.replaceAll(`“${symbol}”`, '').includes(symbol))).toEqual([]);
}

test('on no page does the symbol of a token continue the number beside it', async ({
  page,
  devnet,
}) => {
  const { zun } = devnet.world.chains;
  const symbol = '777 ZUN';
  const id = createToken(zun, { name: 'Prize', symbol, decimals: 0 });
  for (const { address } of [alice, bob]) mintToken(zun, id, address, 5n);
  approveToken(zun, id, bob.address, alice.address, 5n);
  const goHome = () => page.getByRole('tab', { name: 'Home' }).click();

  await importWallet(page, alice.mnemonic);
  await expectOnlyQuoted(page, symbol);

  await press(page, /^Prize, /);
  await expectOnlyQuoted(page, symbol);
  await press(page, 'Receive');
  await expectOnlyQuoted(page, symbol);
  await press(page, 'Back');
  await press(page, 'Send');
  await page.getByLabel('Recipient Address or Name').fill(bob.address);
  await page.getByLabel(/^Amount/).fill('5');
  await expect(page.getByText(/^Amount: 5 /)).toBeVisible();
  await expectOnlyQuoted(page, symbol);
  await press(page, 'Send Transaction');
  await expect(page.getByRole('button', { name: 'Confirm & Send' })).toBeVisible();
  await expectOnlyQuoted(page, symbol);

  await goHome();
  await goHome();
  await press(page, /^History/);
  await expectOnlyQuoted(page, symbol);
  await press(page, /^Received.*777 ZUN/);
  await expect(page.getByText('Transaction ID')).toBeVisible();
  await expectOnlyQuoted(page, symbol);

  await goHome();
  await goHome();
  await press(page, /to claim/);
  await expectOnlyQuoted(page, symbol);
  await press(page, /^Prize from/);
  await expect(page.getByText('Amount to Claim')).toBeVisible();
  await expectOnlyQuoted(page, symbol);
});
