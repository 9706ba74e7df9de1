import { TransactionType } from 'algosdk';
import { transaction } from '../../../devnet/actions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, importWallet, test } from '../support/wallet.ts';

const { alice } = people;

test('the account information shows the same total as the home screen, and the participation status', async ({
  page,
  devnet,
}) => {
  const shown = (text: string | RegExp) => page.getByText(text).filter({ visible: true });
  const open = () => page.getByRole('button', { name: 'Account information' }).click();
  await importWallet(page, alice.mnemonic);
  await expect(shown(/^Algorand$/).first()).toBeVisible();
  await open();
  await expect(shown('Status: Offline')).toHaveCount(2);
  await expect(shown(/^2 months \d+ days$/)).toBeVisible();
  await expect(page.getByRole('img', { name: /^Pie chart/ })).toBeVisible();
  const figure = shown('Total Portfolio')
    .locator('..')
    .getByText(/^\$[1-9]/);
  const total = await figure.innerText();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await page.getByRole('button', { name: /back/i }).click();
  await expect(figure).toBeHidden();
  await expect(shown(total)).toBeVisible();

  const { zun } = devnet.world.chains;
  const voteLast = zun.lastRound + 100_000;
  const keyregParams = {
    voteKey: new Uint8Array(32).fill(1),
    selectionKey: new Uint8Array(32).fill(2),
    stateProofKey: new Uint8Array(64).fill(3),
    voteFirst: zun.lastRound,
    voteLast,
    voteKeyDilution: 100,
  };
  zun.apply([
    transaction(zun, { type: TransactionType.keyreg, sender: alice.address, keyregParams }),
  ]);
  await open();
  await expect(shown('Status: Online (Participating)')).toBeVisible();
  await expect(shown(`Key Expires: Round ${voteLast}`)).toBeVisible();
  await expect(shown('Time Remaining: 3 days, 5 hours')).toBeVisible();
});
