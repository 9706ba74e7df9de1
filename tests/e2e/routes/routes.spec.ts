/*
 * Opens the routes tour by tour, with one test and one phone per tour, and looks for faults in
 * what they show. goTo performs a route's steps, and the checks start once its last text is
 * visible, since a half-loaded screen would give misleading results. Most findings are soft, so
 * one bad screen does not hide those after it. The lock check comes last and must unlock the phone
 * again, because the next route continues on the same page.
 */
import type { Page } from '@playwright/test';
import { lock } from '../support/reactInternals.ts';
import { findUnreachableControls } from '../support/keyboard.ts';
import { resize } from '../support/textSize.ts';
import { findLayoutFaults } from '../support/layoutFaults.ts';
import { findAccessibilityFaults, findUnreadableTexts } from '../support/accessibilityFaults.ts';
import { prepareHardNftTheme, showNftTheme } from '../support/hardNftTheme.ts';
import { expect, pin } from '../support/wallet.ts';
import { goTo, routesOf, test } from './tour.ts';
import { tours, visits } from './visits.ts';

const softly = expect.configure({ soft: true });

test.use({ isMobile: true });

/** Width, height and text size of the narrowest phone and of a common one. */
const phones = { light: [320, 568, 1.3], dark: [390, 844, 1] } as const;

/** PICTURES=<folder> saves a screenshot of every route. */
async function expectReadable(page: Page, name: string) {
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme });
    await resize(page, phones[colorScheme]);
    await expectNoFaults(page, `${colorScheme}-${name}`, findAccessibilityFaults);
    // Only the dark pass gets here, as phones.dark is 390 wide and phones.light 320.
    if (phones[colorScheme][0] === 390)
      expect.soft(await findLayoutFaults(page), `${name}, layout`).toEqual([]);
    await showNftTheme(page, true);
    await expectNoFaults(page, `${colorScheme}-${name}-nft`, findUnreadableTexts);
    await showNftTheme(page, false);
  }
}

async function expectNoFaults(page: Page, name: string, find: (page: Page) => Promise<string[]>) {
  // Up to three runs, of which the last one counts: a fault that is gone in the second run is not
  // reported.
  let faults = await find(page);
  // The page may have changed between two screenshots
  for (let again = 0; again < 2 && faults.length > 0; again++) faults = await find(page);
  expect.soft(faults, name).toEqual([]);
  const folder = process.env.PICTURES;
  if (folder) await page.screenshot({ path: `${folder}/${name}.png` });
}

/** Returns all visible texts outside of the lock screen. */
const textsBesideLock = (page: Page) =>
  page.getByText('Enter your PIN to unlock').evaluate((prompt) => {
    const layer = prompt.closest('dialog')!;
    // Elements without child elements stand for the texts, so a parent does not repeat what its
    // children contain. The empty ones are dropped at the end, and an empty list means that
    // nothing shows beside the lock.
    return [...document.body.querySelectorAll('*')]
      .filter((element) => !layer.contains(element) && element.childElementCount === 0)
      .filter((element) => element.checkVisibility({ opacityProperty: true }))
      .map((element) => element.textContent)
      .filter(Boolean);
  });

async function expectHiddenByLock(page: Page, name: string) {
  await lock(page);
  // Soft, so that the PIN is still typed after a leak and the tour can go on.
  await softly.poll(() => textsBesideLock(page), `${name}, locked`).toEqual([]);
  await page.keyboard.type(pin);
  await expect(page.getByText('Enter your PIN to unlock')).toBeHidden();
}

for (const tour of tours) {
  test(`every route is readable, usable by keyboard and hidden by the lock screen: ${tour}`, async ({
    startTour,
  }) => {
    test.slow(); // up to a dozen screens
    const visitor = await startTour(tour);
    const { page } = visitor;
    await prepareHardNftTheme(page);
    for (const name of routesOf(tour)) {
      await test.step(name, async () => {
        await goTo(visitor, name);
        const [, shows] = visits[name];
        await expect(page.getByText(shows).filter({ visible: true }).first()).toBeVisible();
        await expectReadable(page, name);
        expect.soft(await findUnreachableControls(page), `${name}, by keyboard`).toEqual([]);
        // The first run has no imported wallet, so the PIN would unlock nothing.
        if (tour !== 'first run') await expectHiddenByLock(page, name);
      });
    }
  });
}
