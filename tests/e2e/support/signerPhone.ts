/*
 * Plays the air-gapped signing between two phones, one of which is turned into an offline signer.
 * Data passes from screen to camera: a code is read from one phone's page and written into the
 * video that the other phone's camera shows. `becomeSigner` has to come before `pair`, which
 * expects the device name that it sets.
 */
import type { Page } from '@playwright/test';
import { readCode } from './camera.ts';
import type { Phone } from './phones.ts';
import { expect, typePin } from './wallet.ts';

/**
 * Takes the first match, where Playwright would otherwise refuse to choose between several
 * buttons.
 */
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).first().click();

async function openSignerSettings(page: Page) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, 'Air-gapped Signing');
}

/** Switches the app to signer mode as "Old phone", and disconnects it from the network. */
export async function becomeSigner({ page }: Phone, devnetUrl: string, { isEmpty = false } = {}) {
  await openSignerSettings(page);
  await press(page, 'Signer Mode');
  await page.getByLabel('Device Name').fill('Old phone');
  await press(page, 'Set Up');
  if (isEmpty) {
    await press(page, 'Continue without account');
  } else {
    await expect(page.getByText('Enter your PIN to unlock')).toBeVisible();
    await typePin(page);
  }
  await expect(page.getByRole('tab', { name: 'Signer' })).toBeVisible();
  // The connection is cut only after the signer's tab has appeared, so the setup itself still runs
  // with the network.
  await page.route(`${devnetUrl}/**`, (route) => route.abort());
}

/** Adds the signer's only account to the wallet. */
export async function pair(wallet: Phone, signer: Phone) {
  await press(signer.page, 'Export Accounts');
  // The code is in the wallet's camera video before the import is opened.
  await wallet.showToCamera([
    await readCode(signer.page.getByRole('img', { name: 'Pairing code' })),
  ]);
  await openSignerSettings(wallet.page);
  await press(wallet.page, 'Import from Signer');
  // This button's name requires that the signer exports exactly one account.
  await press(wallet.page, 'Import 1 Account');
  await press(wallet.page, 'OK');
  await expect(wallet.page.getByText('Old phone')).toBeVisible();
}

/** Reads the QR code on the screen, or all frames of an animated one in their order. */
export async function readQrFrames(page: Page, label: string): Promise<string[]> {
  const code = page.getByRole('img', { name: label });
  await expect(code).toBeVisible();
  const counter = page.getByText(/^Frame \d+ \/ \d+$/);
  // `isVisible` doesn't wait, so the code has to be on the screen before the counter is looked
  // for.
  if (!(await counter.isVisible())) return [await readCode(code)];
  // Otherwise the picture could change between two readings.
  await press(page, 'Pause');
  // "Frame 2 / 5" gives 5.
  const count = Number((await counter.textContent())!.split('/ ')[1]);
  const frames: string[] = [];
  // Reading begins with the frame that is on show after the pause, whatever its number.
  for (let i = 0; i < count; i++) {
    frames.push(await readCode(code));
    await press(page, 'Next frame');
  }
  return frames;
}
