/*
 * Chooses an NFT as the theme, first from the wallet's own and then from a whole collection. The
 * picker stays open between the choices, and the name in the Theme row tells which one has been
 * accepted. An image that cannot be loaded must leave the theme unchanged. The reload at the end
 * shows that the last choice was stored.
 */
import { people } from '../../../devnet/seed/inhabitants.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

test('the theme can use an own NFT or one of a collection', async ({ page, devnet }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  // The Theme row's text, which names the NFT in use.
  const theme = (name: string) => page.getByText(`System Default • ${name}`);
  // Disables the browser's cache, which would otherwise respond to HEAD requests
  await page.route(`${devnet.url}/ipfs/**`, (route) => route.continue());
  await importWallet(page, people.alice.mnemonic);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await button(/^Theme/).click();
  await expect(page.getByRole('switch', { name: 'Use NFT Theme' })).not.toBeChecked();
  await expect(button('Select NFT')).toHaveCount(0);
  await page.getByRole('switch', { name: 'Use NFT Theme' }).click();
  await button('Select NFT').click();

  // Applies to a single HEAD request, so the next NFT loads without the fault being removed.
  const fault = { path: '*', method: 'HEAD', kind: 'status', status: 403, times: 1 };
  await fetch(`${devnet.url}/control/faults`, { method: 'POST', body: JSON.stringify(fault) });
  await button('Harbour Lights #1, #1').click();
  await expect(page.getByText('Unable to load NFT image.')).toBeVisible();
  await button(/^OK$/).click();
  await expect(theme('Harbour Lights #1')).toHaveCount(0);

  await button('Harbour Lights #2, #2').click();
  // Attached is enough here, as the picker is still open. The row must be visible after the
  // restart.
  await expect(theme('Harbour Lights #2')).toBeAttached();
  await page.getByRole('tab', { name: 'Browse Collections' }).click();
  await button(/^Harbour Lights, /).click();
  await expect(button('Harbour Lights #1, #1, yours')).toBeVisible();
  await button('Harbour Lights #4, #4').click();
  await expect(theme('Harbour Lights #4')).toBeAttached();

  await button('Close').click();
  await expect(page.getByRole('switch', { name: 'Show Background Image' })).toBeChecked();
  await expect(page.getByRole('radio', { name: 'Vibrant' })).toBeChecked();
  await button('Change NFT').click();
  // The picker opens again in the collection of the chosen NFT, not in the list of own ones.
  await expect(button('Back to collections')).toBeVisible();

  await page.reload();
  await typePin(page);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await expect(theme('Harbour Lights #4')).toBeVisible();
});
