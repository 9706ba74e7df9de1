/*
 * Publishes updates on the devnet and follows what the app makes of them, from the banner on the
 * home screen to the restart. Tests change the server's side through the world object or the
 * control requests, and the app notices at its next check or download. An accepted update ends in
 * a page load, which is why the tests wait for that event. A refused one must give its reason and
 * leave no banner behind.
 */
import type { Page } from '@playwright/test';
import type { Devnet } from '../../../devnet/devnet.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name });
const banner = (page: Page) => button(page, 'Tap to download and install');

const control = (devnet: Devnet, name: string, body: object) =>
  fetch(`${devnet.url}/control/${name}`, { method: 'POST', body: JSON.stringify(body) });

/**
 * Makes the list of valid updates unavailable while the update itself can still be found.
 */
const hideList = (devnet: Devnet) =>
  control(devnet, 'faults', { path: '/site/valid_app_updates.json', kind: 'status', status: 503 });

async function openAbout(page: Page) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await button(page, 'About Zun Wallet').click();
}

test('a valid update is offered, can be dismissed, and runs after the installation', async ({
  page,
  devnet,
}) => {
  const id = devnet.world.updates.publish();
  await importWallet(page, people.alice.mnemonic);
  await button(page, 'Dismiss update').click();
  // Dismissing removes the banner, but the check in the settings below offers the same update
  // again.
  await expect(banner(page)).toHaveCount(0);

  await openAbout(page);
  await expect(page.getByText('Build', { exact: true })).toBeVisible();
  await button(page, 'Check for Updates').click();
  await expect(page.getByText('Go to Home to download and install')).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  // The wait has to begin before the tap, or a quick restart could be missed.
  await Promise.all([page.waitForEvent('load'), banner(page).click()]);

  await typePin(page);
  await openAbout(page);
  // The first eight characters of the published id prove that the new update is running, not just
  // that the page was loaded again.
  await expect(page.getByText(`${id.slice(0, 8)} • `)).toBeVisible();
  await button(page, 'Check for Updates').click();
  await expect(page.getByText('You are running the latest version')).toBeVisible();
});

test('an update whose download ends while a recovery phrase is shown restarts the app only when asked', async ({
  page,
  devnet,
}) => {
  devnet.world.updates.publish();
  await importWallet(page, people.alice.mnemonic);
  let finishDownload = () => {};
  // The executor runs at once, so finishDownload already resolves this promise when the route
  // below is set up.
  const finished = new Promise<void>((resolve) => (finishDownload = resolve));
  await expect(banner(page)).toBeVisible();
  // Holds the manifest back until finishDownload is called. Set up after the banner has appeared,
  // so that the check that found the update is not held up as well.
  await page.route('**/updates/manifest', async (route) => {
    await finished;
    await route.continue();
  });
  await banner(page).click();
  await expect(page.getByText('Downloading update...')).toBeVisible();

  // Leads to a newly generated phrase while the download is pending. The last match is pressed
  // because screens below may have buttons of the same name.
  for (const name of [
    /^Account selector/,
    'Add account',
    'Create New Account',
    'Generate New Account',
  ])
    await page.getByRole('button', { name }).last().click();
  const words = page.getByLabel(/^\d+: [a-z]+$/);
  await expect(words).toHaveCount(25);
  // Kept for comparison: after a restart the same words would not be on the screen.
  const written = await words.allTextContents();
  finishDownload();
  await expect(page.getByText('Finish what you have begun')).toBeVisible();

  // Nor when the user looks at another tab
  await page.getByRole('tab', { name: 'Home' }).click();
  // The tap must have no effect while the phrase is unfinished on the other tab.
  await button(page, 'Tap to restart the app').click();
  await expect(page.getByText('Installing update...')).toHaveCount(0);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await expect(words).toHaveText(written);

  // Leaves the phrase and confirms it in the dialog. Only then may the same button restart the
  // app.
  await button(page, 'Go back').last().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Go Back' }).click();
  await page.getByRole('tab', { name: 'Home' }).click();
  await Promise.all([page.waitForEvent('load'), button(page, 'Tap to restart the app').click()]);
});

test('unverified, forged, unlisted and revoked updates are not offered', async ({
  page,
  devnet,
}) => {
  const { updates } = devnet.world;
  // Checks the reason as well as the missing offer, since a check that never ran would show no
  // offer either.
  const expectRefusal = async (text: string) => {
    await button(page, 'Check for Updates').click();
    await expect(page.getByText(text)).toBeVisible();
    await expect(page.getByText('Tap to download and install')).toHaveCount(0);
  };
  updates.publish();
  // Must precede the import, so that the list is already unavailable at the app's first check.
  await hideList(devnet);
  await importWallet(page, people.alice.mnemonic);
  await openAbout(page);
  await expectRefusal('Unable to verify update security');

  // Brings the list back. Otherwise the refusals below would come from the missing list and not
  // from the update itself.
  await fetch(`${devnet.url}/control/faults`, { method: 'DELETE' });
  await control(devnet, 'updates', { revoke: true });
  await expectRefusal('This update failed security validation');
  await control(devnet, 'updates', { publish: 'forged' });
  await expectRefusal('The signature of the update is not valid');
  await control(devnet, 'updates', { publish: 'unlisted' });
  await expectRefusal('This update failed security validation');
});

test('an update that the server replaced before the tap is not installed', async ({
  page,
  devnet,
}) => {
  devnet.world.updates.publish();
  await importWallet(page, people.alice.mnemonic);
  await expect(banner(page)).toBeVisible();
  // The banner still belongs to the valid update, but the tap now fetches the unlisted one, so the
  // check has to be repeated at the download.
  devnet.world.updates.publish('unlisted');
  await banner(page).click();
  await expect(page.getByText('Update rejected')).toBeVisible();
  await expect(banner(page)).toHaveCount(0);

  await page.reload();
  await typePin(page);
  await openAbout(page);
  // The first test sees this label before its installation, so the app still runs what it ran
  // before.
  await expect(page.getByText('Build', { exact: true })).toBeVisible();
});
