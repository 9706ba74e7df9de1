import type { Page } from '@playwright/test';
import { lock } from '../support/insides.ts';
import { outOfReach } from '../support/keyboard.ts';
import { resize } from '../support/textSize.ts';
import { visibleFaults } from '../support/visibleFaults.ts';
import { expect, pin } from '../support/wallet.ts';
import { goTo, routesOf, test } from './tour.ts';
import { tours, visits } from './visits.ts';

const softly = expect.configure({ soft: true });

test.use({ isMobile: true });

/** The narrowest phone with larger text, and a common one: its width, its height and its text size. */
const phones = { light: [320, 568, 1.3], dark: [390, 844, 1] } as const;

/** PICTURES=<folder> keeps a picture of every route. */
async function expectReadable(page: Page, name: string) {
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme });
    await resize(page, phones[colorScheme]);
    let faults = await visibleFaults(page);
    // The theme or a late answer may have arrived between two of its pictures
    for (let again = 0; again < 2 && faults.length > 0; again++) faults = await visibleFaults(page);
    expect.soft(faults, `${name}, ${colorScheme}`).toEqual([]);
    const folder = process.env.PICTURES;
    if (folder) await page.screenshot({ path: `${folder}/${colorScheme}-${name}.png` });
  }
}

/** Whatever is drawn outside of the lock's own layer, sheets and dialogs too. */
const textsBesideLock = (page: Page) =>
  page.getByText('Enter your PIN to unlock').evaluate((prompt) => {
    const layer = prompt.closest('dialog')!;
    return [...document.body.querySelectorAll('*')]
      .filter((element) => !layer.contains(element) && element.childElementCount === 0)
      .filter((element) => element.checkVisibility({ opacityProperty: true }))
      .map((element) => element.textContent)
      .filter(Boolean);
  });

async function expectHiddenByLock(page: Page, name: string) {
  await lock(page);
  await softly.poll(() => textsBesideLock(page), `${name}, locked`).toEqual([]);
  await page.keyboard.type(pin);
  await expect(page.getByText('Enter your PIN to unlock')).toBeHidden();
}

for (const tour of tours) {
  test(`every route can be read, used by keyboard and locked: ${tour}`, async ({ begin }) => {
    test.slow(); // up to a dozen screens
    const visitor = await begin(tour);
    const { page } = visitor;
    for (const name of routesOf(tour)) {
      await test.step(name, async () => {
        await goTo(visitor, name);
        const [, shows] = visits[name];
        await expect(page.getByText(shows).filter({ visible: true }).first()).toBeVisible();
        await expectReadable(page, name);
        expect.soft(await outOfReach(page), `${name}, by keyboard`).toEqual([]);
        if (tour !== 'first run') await expectHiddenByLock(page, name);
      });
    }
  });
}
