import { people } from '../../devnet/seed/inhabitants.ts';
import { visibleFaults } from './support/visibleFaults.ts';
import { expect, importWallet, test, typePin } from './support/wallet.ts';

const { alice, bob } = people;

test('a friend is found by name, kept with a note over a restart, paid and removed', async ({ page }) => {
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  const look = async (n: string) => { await page.waitForTimeout(600); await page.screenshot({path:`/tmp/f${n}.png`}); expect.soft(await visibleFaults(page)).toEqual([]); };
  await importWallet(page, alice.mnemonic);
  await page.getByRole('tab', { name: 'Friends' }).click();
  await expect(page.getByText('No friends yet')).toBeVisible();
  await look('1');

  await press('My Profile');
  await expect(page.getByText('Your Ilumo profile is how friends find you')).toBeVisible();
  await look('2');
  await press('Go back');

  await page.getByLabel('Search friends').fill(' bob ');
  await press('Search Ilumo for "bob"');
  await page.getByRole('button', { name: 'Add bob.zun' }).waitFor();
  await look('3');
  await press('Add bob.zun');
  await press('View Profile');
  await press('Favorite');
  await expect(page.getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible();
  await look('4');

  // The note is stored with the page still open and the field still focused
  await page.getByLabel('Private Notes').fill('Owes me a ladder');
  await expect.poll(() => storedTexts(page)).toContain('Owes me a ladder');
  await look('5');
  await page.reload();
  await typePin(page);

  await press('Send');
  await press(/account or friend|Select|Choose/i);
  await page.getByRole('tab', { name: 'Friends' }).last().click();
  await page.getByLabel('Search recipients').fill('LADDER');
  await look('6');
  await press(/^bob.zun ★/);
  await expect(page.getByLabel('Recipient Address or Name')).toHaveValue(bob.address);

  await page.getByRole('tab', { name: 'Friends' }).first().click();
  await expect(page.getByRole('heading', { name: 'Favorites' })).toBeVisible();
  await look('7');
  await press(/^bob.zun, /);
  await press('Remove');
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByText('No friends yet')).toBeVisible();
});
