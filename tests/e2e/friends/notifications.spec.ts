import type { Page } from '@playwright/test';
import { fund } from '../../../devnet/actions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import {
  allowNotifications,
  systemNotification,
  waitForSubscription,
} from '../support/notifications.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, dave } = people;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();
const toggle = (page: Page, name: string) => page.getByRole('switch', { name });
const ENABLE = 'Enable Push Notifications';

async function openSettings(page: Page) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, 'Push Notifications');
}

async function restart(page: Page) {
  await page.reload();
  await typePin(page);
}

test('notifications can’t be enabled without the permission or the back end, and the app says why', async ({
  page,
  devnet,
  request,
}) => {
  await importWallet(page, dave.mnemonic);
  await page.evaluate(() => (Notification.requestPermission = async () => 'denied'));
  await openSettings(page);
  await expect(toggle(page, 'Incoming ZUN')).toBeDisabled();
  await toggle(page, ENABLE).click();
  await expect(page.getByText('Permission Required')).toBeVisible();
  await press(page, 'OK');
  await expect(toggle(page, ENABLE)).not.toBeChecked();

  await allowNotifications(page);
  const faults = `${devnet.url}/control/faults`;
  await request.post(faults, { data: { kind: 'status', status: 503, path: '/backend/*' } });
  await toggle(page, ENABLE).click();
  await expect(page.getByText('Failed to enable notifications')).toBeVisible();
  await press(page, 'OK');
  await request.delete(faults);
  await toggle(page, ENABLE).click();
  await expect(page.getByText('Push notifications have been enabled')).toBeVisible();
  await press(page, 'OK');
  await expect(toggle(page, 'Incoming ZUN')).toBeEnabled();
});

test.describe('with permission', () => {
  test.beforeEach(async ({ page, devnet }) => {
    await allowNotifications(page);
    await importWallet(page, dave.mnemonic);
    await waitForSubscription(devnet, dave.address);
  });

  test('only payments above the minimum cause a notification', async ({ page, devnet }) => {
    const { backend, chains } = devnet.world;
    const stored = () => backend.rows.account_subscriptions[0]?.min_zun_amount;
    await openSettings(page);
    const minimum = page.getByLabel('Minimum ZUN Amount');
    await minimum.fill('1a2');
    await expect(minimum).toHaveValue('12');
    await minimum.blur();
    await expect.poll(stored).toBe(12_000_000);

    fund(chains.zun, dave.address, 11_999_999n);
    fund(chains.zun, dave.address, 12_500_000n);
    await expect(systemNotification(page)).toContainText('12.5 ZUN from');
    await expect(page.getByText('Payment received')).toHaveCount(2); // the app's toast too
    expect(backend.push.sent).toHaveLength(1);
  });

  test('notifications stay disabled after a restart', async ({ page, devnet }) => {
    const { rows, push } = devnet.world.backend;
    await openSettings(page);
    await toggle(page, ENABLE).click();
    await press(page, 'Disable');
    await expect(toggle(page, ENABLE)).not.toBeChecked();

    const activeBefore = rows.push_tokens[0]!.last_active_at;
    await restart(page);
    await expect.poll(() => rows.push_tokens[0]!.last_active_at).not.toBe(activeBefore);
    await openSettings(page);
    await expect(toggle(page, ENABLE)).not.toBeChecked();
    fund(devnet.world.chains.zun, dave.address, 1_000_000n);
    expect([rows.account_subscriptions, push.sent]).toEqual([[], []]);
  });

  test('while the back end is down, settings are neither shown as off nor as saved', async ({
    page,
    devnet,
    request,
  }) => {
    const faults = `${devnet.url}/control/faults`;
    const goDown = () =>
      request.post(faults, { data: { kind: 'status', status: 503, path: '/backend/*' } });
    await goDown();
    await openSettings(page);
    await expect(page.getByText('could not be loaded')).toBeVisible();
    await expect(toggle(page, ENABLE)).toHaveCount(0);
    await request.delete(faults);
    await press(page, 'Try Again');
    await expect(toggle(page, ENABLE)).toBeChecked();

    await goDown();
    const refused = page.waitForResponse((response) => response.status() === 503);
    await toggle(page, 'NFT Transfers').click();
    await refused;
    await expect(toggle(page, 'NFT Transfers')).toBeChecked();
    await toggle(page, ENABLE).click();
    await press(page, 'Disable');
    await expect(page.getByText('Failed to disable notifications.')).toBeVisible();
  });

  test('a new watch account is subscribed without messages, and has its own settings', async ({
    page,
    devnet,
  }) => {
    await press(page, /^Account selector/);
    await press(page, 'Add account');
    await press(page, 'Add Watch Account');
    await page.getByLabel('Algorand Address *').fill(alice.address);
    await page.getByLabel('Account Label (Optional)').fill('Watched');
    await press(page, 'Add Watch Account');
    await waitForSubscription(devnet, alice.address);
    await restart(page);

    await openSettings(page);
    const choose = async (name: RegExp) => {
      await press(page, /^Account selector/);
      await press(page, name);
    };
    await choose(/^Watched/);
    await expect(page.getByText('Watch-only accounts cannot decrypt messages')).toBeVisible();
    await expect(toggle(page, 'New Messages')).toBeDisabled();
    await expect(toggle(page, 'New Messages')).not.toBeChecked();
    await choose(/^Main Account/);
    await expect(toggle(page, 'New Messages')).toBeChecked();
  });

  test('the locked app shows no toast in addition to the notification', async ({
    page,
    devnet,
  }) => {
    const { rows } = devnet.world.backend;
    const activeBefore = rows.push_tokens[0]!.last_active_at;
    await page.reload();
    await expect.poll(() => rows.push_tokens[0]!.last_active_at).not.toBe(activeBefore);
    fund(devnet.world.chains.zun, dave.address, 1_000_000n);
    await expect(systemNotification(page)).toContainText('Payment received');
    expect(await page.getByText('Payment received').count()).toBe(1);
  });

  test('deleting the last account removes the phone from the back end', async ({
    page,
    devnet,
  }) => {
    const { rows } = devnet.world.backend;
    await page.getByRole('tab', { name: 'Settings' }).click();
    await press(page, /^Delete "/);
    await press(page, 'Delete');
    await expect.poll(() => [rows.account_subscriptions, rows.push_tokens]).toEqual([[], []]);
  });
});
