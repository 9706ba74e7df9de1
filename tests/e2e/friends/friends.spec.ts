import { pay } from '../../../devnet/actions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { storedTexts } from '../support/traces.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;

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

test('a friend’s name that was sold pays nobody before it is known who is meant, and names nobody else', async ({
  page,
  devnet,
}) => {
  const press = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: true }).last().click();
  const short = ({ address }: { address: string }) =>
    `${address.slice(0, 6)}...${address.slice(-4)}`;
  await importWallet(page, alice.mnemonic);
  await page.getByRole('tab', { name: 'Friends' }).click();
  await page.getByLabel('Search friends').fill('bob');
  await press('Search Ilumo for "bob"');
  await press('Add bob.zun');
  await press('OK');
  await page.getByRole('tab', { name: 'Home' }).click();
  await press('History');
  await expect(page.getByText('From: bob.zun').first()).toBeVisible();

  devnet.world.names.set('bob.zun', { name: 'bob.zun', address: carol.address, metadata: {} });
  const note = 'Hi, Bob here. I lost my old phone, use this address now';
  pay(devnet.world.chains.zun, carol.address, alice.address, 1_000n, { note });
  await page.reload();
  await typePin(page);
  await press('History');
  await expect(page.getByText(`From: ${short(carol)}`).first()).toBeVisible();
  await expect(page.getByText('bob.zun')).toBeHidden();
  await press('Go back');

  await press('Send');
  await page.getByLabel('Recipient Address or Name').fill('bob.zun');
  const question = `bob.zun belongs to ${short(carol)}, not to ${short(bob)}. Ask them which address is right.`;
  await expect(page.getByText(question)).toBeVisible();
  await press(`Pay ${short(bob)}`);
  await expect(page.getByLabel('Recipient Address or Name')).toHaveValue(bob.address);

  await page.getByRole('tab', { name: 'Friends' }).click();
  await page.getByLabel('Search friends').fill('bob.z');
  await press('Search Ilumo for "bob.z"');
  await press(/^bob.zun, /);
  await press(`Use ${short(carol)}`);
  await expect(page.getByText(carol.address)).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  await press('Go back');
  await press('History');
  await expect(page.getByText('From: bob.zun').first()).toBeVisible();
});
