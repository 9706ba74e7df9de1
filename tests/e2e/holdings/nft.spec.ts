import { collectionNfts, collections } from '../../../devnet/nfts.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import type { World } from '../../../devnet/world.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob } = people;

const ownerOf = ({ chains: { zun } }: World, name: string, number: bigint) => {
  const collection = collections(zun).find((candidate) => candidate.name === name)!;
  return collectionNfts(zun, collection).find(({ tokenId }) => tokenId === number)!.owner;
};

test('an NFT disappears from the gallery after it is sent', async ({ page, devnet }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await importWallet(page, alice.mnemonic);
  await page.getByRole('tab', { name: 'NFTs', exact: true }).click();
  await expect(page.getByText('4 NFTs')).toBeVisible();

  await press('Harbour Lights #2, #2');
  await press('Send');
  await page.getByLabel('Recipient Address or Name').fill('bob.zun');
  await press('Send Transaction');
  await expect(page.getByText('Confirm Transaction')).toBeVisible();
  await press('Confirm & Send');
  await typePin(page);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  expect(ownerOf(devnet.world, 'Harbour Lights', 2n)).toBe(bob.address);

  await press('Back to Home');
  await expect(page.getByText('3 NFTs')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Harbour Lights #1, #1' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Harbour Lights #2, #2' })).toHaveCount(0);
});
