/*
 * Prepares a phone for a tour and leads it to single routes. startTour has to come first, since
 * the visitor it returns carries the page, world and account id that the steps in visits.ts read.
 * goTo then performs these steps and waits until the app reports the wanted route.
 */
import { people } from '../../../devnet/seed/inhabitants.ts';
import { test as base } from '../support/dApps.ts';
import { currentRoute } from '../support/reactInternals.ts';
import { becomeSigner } from '../support/signerPhone.ts';
import { allowTextSizes } from '../support/textSize.ts';
import { readEntry } from '../support/storeAccounts.ts';
import { expect, importWallet } from '../support/wallet.ts';
import { type tours, type Visitor, visits } from './visits.ts';

type Tour = (typeof tours)[number];

/**
 * Keeps the order of the entries in visits, which matters to routes that build on an earlier one.
 */
export const routesOf = (tour: Tour) =>
  (Object.keys(visits) as (keyof typeof visits)[]).filter((name) => visits[name][0] === tour);

export const test = base.extend<{ startTour: (tour: Tour) => Promise<Visitor> }>({
  startTour: async ({ openPhone, newDApp, devnet }, provide) => {
    await provide(async (tour) => {
      const phone = await openPhone();
      const { page } = phone;
      const visitor = { ...phone, newDApp, world: devnet.world, url: devnet.url, accountId: '' };
      await phone.showToCamera(['']);
      await allowTextSizes(page);
      page.setDefaultTimeout(20_000);
      // Stops before the import, so accountId stays empty on this tour.
      if (tour === 'first run') {
        await page.goto('/');
        await expect(page.getByText('Create New Account')).toBeVisible();
        return visitor;
      }
      await importWallet(page, people.alice.mnemonic);
      await page.getByRole('tab', { name: 'Settings' }).click();
      await page.getByRole('button', { name: 'Experimental Features' }).click();
      for (const name of ['DEX Swapping', 'Encrypted Messaging']) {
        await page.getByRole('switch', { name }).click();
      }
      if (tour === 'signer') await becomeSigner(phone, devnet.url);
      // Read after the import, as there is no active account before it.
      const wallet = await readEntry(page, 'wallet', 'zun_wallet_metadata');
      return { ...visitor, accountId: wallet.activeAccountId };
    });
  },
});

export async function goTo(visitor: Visitor, name: keyof typeof visits) {
  const [, , ...way] = visits[name];
  // One after another, because a step acts on the screen that the previous one opened.
  for (const step of way) await step(visitor);
  await expect.poll(() => currentRoute(visitor.page)).toBe(name);
}
