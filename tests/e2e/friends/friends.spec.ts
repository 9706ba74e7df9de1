import { people } from '../../../devnet/seed/inhabitants.ts';
import { storedTexts } from '../support/traces.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob } = people;

test('a friend is added by name, keeps a note after a restart, is chosen as recipient and removed', async ({
  page,
}) => {
  const press = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: true }).last().click();
  await importWallet(page, alice.mnemonic);
  await page.getByRole('tab', { name: 'Friends' }).click();
  await expect(page.getByText('No friends yet')).toBeVisible();

  await press('My Profile');
  await expect(page.getByText('Your Ilumo profile is how friends find you')).toBeVisible();
  await press('Go back');

  await page.getByLabel('Search friends').fill(' bob ');
  await press('Search Ilumo for "bob"');
  await press('Add bob.zun');
  await press('View Profile');
  await press('Favorite');
  await expect(page.getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible();

  // The note is stored while the field is still focused
  await page.getByLabel('Private Notes').fill('Owes me a ladder');
  await expect.poll(() => storedTexts(page)).toContain('Owes me a ladder');
  await page.reload();
  await typePin(page);

  await press('Send');
  await press('Choose an account or a friend');
  const lists = page.getByRole('tablist').filter({ hasText: 'Accounts' });
  await lists.getByRole('tab', { name: 'Friends' }).click();
  await page.getByLabel('Search recipients').fill('LADDER');
  await press(/^bob.zun ★/);
  await expect(page.getByLabel('Recipient Address or Name')).toHaveValue(bob.address);

  await expect(lists).toBeHidden();
  await press('Choose an account or a friend');
  await expect(lists.getByRole('tab', { name: 'Accounts', selected: true })).toBeVisible();
  await expect(page.getByLabel('Search recipients')).toHaveValue('');
  await press('Close');
  await expect(lists).toBeHidden();
  await page.getByRole('tab', { name: 'Friends' }).click();
  await expect(page.getByRole('heading', { name: 'Favorites' })).toBeVisible();
  await press(/^bob.zun, /);
  await press('Remove');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByText('No friends yet')).toBeVisible();
});
