/*
 * Drives the messaging screens: it switches messaging on in the settings, opens the inbox and
 * sends messages. Sending asks for the PIN, so `send` goes through `authorise` before it looks for
 * the result.
 */
import type { Page } from '@playwright/test';
import type { Person } from '../../../devnet/people.ts';
import { expect, importWallet, typePin } from './wallet.ts';

/**
 * Playwright ignores `exact` for a regular expression, so `openInbox` can match the beginning of a
 * name.
 */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

export const composer = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true });

/** Creates a wallet with messaging enabled. */
export async function importMessenger(page: Page, { mnemonic }: Person) {
  await importWallet(page, mnemonic);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Experimental Features' }).click();
  await page.getByRole('switch', { name: 'Encrypted Messaging' }).click();
}

export async function openInbox(page: Page) {
  await button(page, /^Open menu/).click();
  await button(page, 'Messages').click();
}

export async function authorise(page: Page) {
  await expect(page.getByText('Authentication Required')).toBeVisible();
  await typePin(page);
  // Waits for the prompt to go, so that the next step doesn't meet it.
  await expect(page.getByText('Authentication Required')).toBeHidden();
}

export async function send(page: Page, text: string) {
  await composer(page).fill(text);
  await button(page, 'Send message').click();
  await authorise(page);
  // The name goes on after the comma, so this matches its beginning. Several messages can have the
  // same text, hence `first`.
  await expect(page.getByRole('button', { name: `Sent: ${text},` }).first()).toBeEnabled();
}
