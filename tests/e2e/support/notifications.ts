import type { Page } from '@playwright/test';
import type { Devnet } from '../../../devnet/devnet.ts';
import { expect } from './wallet.ts';

/** Call this before the wallet is set up, as the app subscribes only with the browser's permission. */
export const allowNotifications = (page: Page) =>
  page.context().grantPermissions(['notifications']);

/** Waits until the back end would send notifications for this account. */
export async function waitForSubscription({ world }: Devnet, address: string) {
  const { rows, push } = world.backend;
  await expect
    .poll(() => rows.account_subscriptions.map((row) => row.account_address))
    .toContain(address);
  await expect.poll(() => rows.push_tokens.length && push.receivers.size).toBeTruthy();
}

/** The notification banner of the system, above the app and its lock screen. */
export const systemNotification = (page: Page) =>
  page.getByRole('region', { name: 'Notification', exact: true });

export const tapNotification = (page: Page, text: string | RegExp) =>
  systemNotification(page).getByRole('button', { name: text }).click();

/** Closes the app, and opens it with the latest notification that contains this text. */
export async function openAppFromNotification(page: Page, { url }: Devnet, text: string | RegExp) {
  await page.goto(`${url}/push`);
  await page.getByRole('link', { name: text }).first().click();
}
