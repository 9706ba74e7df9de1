import type { Page } from '@playwright/test';
import { person } from '../../../devnet/people.ts';
import {
  registerMessagingKey,
  decryptMessagesFor,
  sendMessages,
} from '../../support/referenceMessenger.ts';
import {
  authorise,
  button,
  composer,
  importMessenger,
  openInbox,
  send,
} from '../support/messages.ts';
import { allowNotifications, waitForSubscription } from '../support/notifications.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, test, typePin } from '../support/wallet.ts';

const [alice, bob, carol] = [person('alice'), person('bob'), person('carol')];

const received = (page: Page, text: string) =>
  page.getByRole('button', { name: `Received: ${text},` });
const threadRow = (page: Page, text: string) => button(page, new RegExp(`${text}”?, Now$`));

async function befriend(page: Page, name: string) {
  await page.getByRole('tab', { name: 'Friends' }).click();
  await page.getByLabel('Search friends').fill(name);
  await button(page, `Search Ilumo for "${name}"`).click();
  await button(page, `Add ${name}.zun`).click();
  await button(page, 'View Profile').click();
}

test('two users add each other, register and exchange messages, which are encrypted on the chain', async ({
  page,
  browser,
  devnet,
}) => {
  test.slow();
  const other = await (await browser.newContext()).newPage();
  await other.addInitScript((url) => (globalThis.ZUN_DEVNET = url), devnet.url);
  await allowNotifications(page);
  await Promise.all([importMessenger(page, alice), importMessenger(other, bob)]);
  await waitForSubscription(devnet, alice.address);
  await Promise.all([befriend(page, 'bob'), befriend(other, 'alice')]);

  // One user registers in the chat, the other one in the inbox
  await button(other, 'Message').click();
  await expect(other.getByText("alice.zun hasn't enabled encrypted messaging yet")).toBeVisible();
  await button(other, 'Enable').click();
  await authorise(other);
  await expect(other.getByText('Enable Messaging')).toBeHidden();
  await other.getByRole('tab', { name: 'Home' }).click(); // an open chat would read the message before the restart
  await openInbox(page);
  await button(page, 'Enable Messaging').click();
  await authorise(page);

  await button(page, 'New Message').click();
  await page.getByLabel('Address or Ilumo name').fill('bob');
  await button(page, /^bob\.zun/).click();
  await send(page, 'Lunch at noon? 🍕');

  await other.reload();
  await typePin(other);
  await openInbox(other);
  await authorise(other);
  await expect(button(other, 'Open menu, 1 unread')).toBeVisible();
  await threadRow(other, 'alice.zun, 1 unread, “Lunch at noon\\? 🍕').click();
  await expect(button(other, 'Open menu')).toBeVisible();
  await send(other, 'Gladly');

  await expect(received(page, 'Gladly')).toBeVisible();
  const { zun } = devnet.world.chains;
  expect([decryptMessagesFor(zun, bob), decryptMessagesFor(zun, alice)]).toEqual([
    ['Lunch at noon? 🍕'],
    ['Gladly'],
  ]);
  for (const { txn } of zun.history.all.slice(-2)) {
    const note = Buffer.from(txn.note).toString();
    expect(note + Buffer.from(note.slice(11), 'base64')).not.toMatch(/Lunch|Gladly/);
  }

  // The sender's copy is only stored on the sender's phone
  await page.reload();
  await typePin(page);
  await openInbox(page);
  await authorise(page);
  await threadRow(page, 'Gladly').click();
  await expect(page.getByRole('button', { name: 'Sent: Lunch at noon?' })).toBeVisible();
  await other.close();
});

test('scrolling up shows each of 120 messages once and in order, without jumps', async ({
  page,
  devnet,
}) => {
  test.slow();
  const { zun } = devnet.world.chains;
  const texts = Array.from({ length: 120 }, (_, place) => `Number ${place}`);
  for (const who of [alice, bob]) registerMessagingKey(zun, who);
  sendMessages(zun, bob, alice, ...texts);
  await importMessenger(page, alice);
  await openInbox(page);
  await authorise(page);
  await threadRow(page, 'Number 119').click();
  await expect(received(page, 'Number 119')).toBeInViewport();

  // The distance of each message from the latest one
  const places = new Map<string, number>();
  const list = page.getByRole('log');
  let scrolled = 0;
  await expect(async () => {
    const { top, bubbles } = await list.evaluate((element) => {
      const top = element.scrollTop;
      const bubbles = [...element.querySelectorAll('[aria-label^="Received"]')].map(
        (bubble) => [bubble.ariaLabel!, top - bubble.getBoundingClientRect().top] as const,
      );
      element.scrollTop += 400;
      return { top, bubbles };
    });
    scrolled = top < scrolled ? Infinity : top;
    const drawn = bubbles.map(([label]) => /Number \d+/.exec(label)![0]);
    expect(new Set(drawn).size).toBe(drawn.length);
    bubbles.forEach(([, place], at) => places.set(drawn[at]!, place));
    await expect(received(page, 'Number 0')).toBeInViewport({ timeout: 100 });
    expect(places.size).toBe(120);
  }).toPass({ intervals: [50], timeout: 90_000 });
  expect(scrolled, 'the list jumped back').toBeLessThan(Infinity);
  expect([...places].sort(([, a], [, b]) => b - a).map(([text]) => text)).toEqual(texts);
});

test('a text that is too long is not sent; a failed message is retried and arrives only once', async ({
  page,
  devnet,
  request,
}) => {
  const { zun } = devnet.world.chains;
  for (const who of [alice, bob]) registerMessagingKey(zun, who);
  sendMessages(zun, bob, alice, 'Hello');
  const faults = `${devnet.url}/control/faults`;
  await request.post(faults, { data: { kind: 'status', status: 503, path: '/backend/*' } });
  await importMessenger(page, alice);
  await openInbox(page);
  await authorise(page);
  await threadRow(page, 'Hello').click();

  await composer(page).fill('é'.repeat(210));
  await expect(page.getByText('420/419')).toBeVisible();
  await expect(button(page, 'Send message')).toBeDisabled();

  await composer(page).fill(' Once ');
  await button(page, 'Send message').click();
  await expect(page.getByLabel('Sending: Once,')).toBeAttached();
  await button(page, 'Cancel').click();
  await expect(page.getByText('Failed to send. Tap to retry.')).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await request.post(faults, {
    data: { kind: 'responseLost', method: 'POST', path: '*/v2/transactions' },
  });
  await request.post(faults, { data: { kind: 'dropped', path: '*/v2/transactions/pending/*' } });
  // Otherwise the chat would find the message on the chain by polling
  const search = { method: 'GET', path: '*/v2/transactions' };
  await request.post(faults, { data: { kind: 'dropped', ...search } });
  await button(page, 'Retry').click();
  await authorise(page);
  await expect(page.getByText('Not confirmed yet. Tap to check again.')).toBeVisible();
  await button(page, 'Retry').click();
  await request.delete(faults);
  await authorise(page);
  await expect(page.getByRole('button', { name: 'Sent: Once,' }).first()).toBeEnabled();
  expect(decryptMessagesFor(zun, bob)).toEqual(['Once']);
});

test('the inbox hides and finds conversations, polls only while unlocked, and closes when messaging is disabled', async ({
  page,
  devnet,
}) => {
  const { zun } = devnet.world.chains;
  registerMessagingKey(zun, alice);
  sendMessages(zun, bob, alice, 'From Bob');
  sendMessages(zun, carol, alice, 'From Carol');
  await page.clock.install();
  await importMessenger(page, alice);
  await openInbox(page);
  await authorise(page);
  const row = (text: string) => button(page, new RegExp(text));

  await row('From Carol').click({ delay: 900 });
  await button(page, 'Hide Conversation').click();
  await expect(row('From Carol')).toBeHidden();
  await button(page, 'Show hidden conversations, 1').click();
  await page.getByLabel('Search conversations').fill(carol.address.slice(0, 8).toLowerCase());
  await expect(row('From Carol')).toBeVisible();
  await expect(row('From Bob')).toBeHidden();
  await page.getByLabel('Search conversations').fill('');
  await button(page, 'Put hidden conversations away').click();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  sendMessages(zun, bob, alice, 'By the poll');
  await page.clock.fastForward('00:31');
  await expect(row('By the poll')).toBeVisible();

  await page.clock.fastForward('06:00');
  await expect(page.getByText('Enter your PIN to unlock')).toBeVisible();
  sendMessages(zun, bob, alice, 'While locked');
  await typePin(page);
  await row('3 unread, “While locked').click();
  await expect(page.getByText("hasn't enabled encrypted messaging yet")).toBeVisible();
  await expect(composer(page)).not.toBeEditable();

  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Experimental Features' }).click();
  await page.getByRole('switch', { name: 'Encrypted Messaging' }).click();
  await expect(page.getByLabel('Received: While locked')).not.toBeAttached();
});
