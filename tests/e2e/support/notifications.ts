import type { Page } from '@playwright/test';
import type { Devnet } from '../../../devnet/devnet.ts';
import { expect } from './wallet.ts';

/** Call it before the wallet is set up: without the browser's permission nothing is pushed. */
export const allowNotifications = (page: Page) =>
  page.context().grantPermissions(['notifications']);

/** Settles once the back end would push to this account. */
export async function untilSubscribed({ world }: Devnet, address: string) {
  const { rows, push } = world.backend;
  await expect
    .poll(() => rows.account_subscriptions.map((row) => row.account_address))
    .toContain(address);
  await expect.poll(() => rows.push_tokens.length && push.receivers.size).toBeTruthy();
}

/** What the system draws, above the app and its lock. */
export const systemNotification = (page: Page) =>
  page.getByRole('region', { name: 'Notification', exact: true });

export const tapNotification = (page: Page, text: string | RegExp) =>
  systemNotification(page).getByRole('button', { name: text }).click();

/** Leaves the app for the list of notifications, and starts it anew by the newest one with this text. */
export async function openAppFromNotification(page: Page, { url }: Devnet, text: string | RegExp) {
  await page.goto(`${url}/push`);
  await page.getByRole('link', { name: text }).first().click();
}
