import type { Page } from '@playwright/test';
import { person } from '../../../devnet/people.ts';
import { register, textsFor, write } from '../../support/otherMessenger.ts';
import {
  authorise,
  button,
  composer,
  importMessenger,
  openInbox,
  send,
} from '../support/messages.ts';
import { allowNotifications, untilSubscribed } from '../support/notifications.ts';
import { visibleFaults } from '../support/visibleFaults.ts';
import { expect, test, typePin } from '../support/wallet.ts';

const [alice, bob, carol] = [person('alice'), person('bob'), person('carol')];

const received = (page: Page, text: string) =>
  page.getByRole('button', { name: `Received: ${text},` });
const threadRow = (page: Page, text: string) => button(page, new RegExp(`${text}, Now$`));

async function befriend(page: Page, name: string) {
  await page.getByRole('tab', { name: 'Friends' }).click();
  await page.getByLabel('Search friends').fill(name);
  await button(page, `Search Ilumo for "${name}"`).click();
  await button(page, `Add ${name}.zun`).click();
  await button(page, 'View Profile').click();
}

test('two apps become friends, register and talk, and the chain holds only ciphertext', async ({
  page,
  browser,
  devnet,
}) => {
  test.slow();
  const other = await (await browser.newContext()).newPage();
  await other.addInitScript((url) => (globalThis.ZUN_DEVNET = url), devnet.url);
  await allowNotifications(page);
  await Promise.all([importMessenger(page, alice), importMessenger(other, bob)]);
  await untilSubscribed(devnet, alice.address);
  await Promise.all([befriend(page, 'bob'), befriend(other, 'alice')]);

  // One registers in a chat that no inbox came before, the other in the inbox
  await button(other, 'Message').click();
  await expect(other.getByText("alice.zun hasn't enabled encrypted messaging yet")).toBeVisible();
  await button(other, 'Enable').click();
  await authorise(other);
  await expect(other.getByText('Enable Messaging')).toBeHidden();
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
  await threadRow(other, 'alice.zun, 1 unread, Lunch at noon\\? 🍕').click();
  await expect(button(other, 'Open menu')).toBeVisible();
  await send(other, 'Gladly');

  await expect(received(page, 'Gladly')).toBeVisible();
  const { zun } = devnet.world.chains;
  expect([textsFor(zun, bob), textsFor(zun, alice)]).toEqual([['Lunch at noon? 🍕'], ['Gladly']]);
  for (const { txn } of zun.history.all.slice(-2)) {
    const note = Buffer.from(txn.note).toString();
    expect(note + Buffer.from(note.slice(11), 'base64')).not.toMatch(/Lunch|Gladly/);
  }

  // The sender's copy is on its phone alone
  await page.reload();
  await typePin(page);
  await openInbox(page);
  await authorise(page);
  await threadRow(page, 'Gladly').click();
  await expect(page.getByRole('button', { name: 'Sent: Lunch at noon?' })).toBeVisible();
  await other.close();
});

test('scrolling up reaches each of 120 messages once, in order, and the list never jumps', async ({
  page,
  devnet,
}) => {
  test.slow();
  const { zun } = devnet.world.chains;
  const texts = Array.from({ length: 120 }, (_, place) => `Number ${place}`);
  for (const who of [alice, bob]) register(zun, who);
  write(zun, bob, alice, ...texts);
  await importMessenger(page, alice);
  await openInbox(page);
  await authorise(page);
  await threadRow(page, 'Number 119').click();
  await expect(received(page, 'Number 119')).toBeInViewport();

  // Each bubble's distance from the newest, whenever it was drawn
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
  expect(scrolled, 'thrown back towards the newest').toBeLessThan(Infinity);
  expect([...places].sort(([, a], [, b]) => b - a).map(([text]) => text)).toEqual(texts);
});

test('a text too long stays in the field; one without an answer is retried and arrives once', async ({
  page,
  devnet,
  request,
}) => {
  const { zun } = devnet.world.chains;
  for (const who of [alice, bob]) register(zun, who);
  write(zun, bob, alice, 'Hello');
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
  expect(await visibleFaults(page)).toEqual([]);

  await request.post(faults, {
    data: { kind: 'responseLost', method: 'POST', path: '*/v2/transactions' },
  });
  await request.post(faults, { data: { kind: 'dropped', path: '*/v2/transactions/pending/*' } });
  // The chat keeps looking, and would find it by itself
  const search = { method: 'GET', path: '*/v2/transactions' };
  await request.post(faults, { data: { kind: 'dropped', ...search } });
  await button(page, 'Retry').click();
  await authorise(page);
  await expect(button(page, 'Retry')).toBeVisible();
  await button(page, 'Retry').click();
  await request.delete(faults);
  await authorise(page);
  await expect(page.getByRole('button', { name: 'Sent: Once,' }).first()).toBeEnabled();
  expect(textsFor(zun, bob)).toEqual(['Once']);
});

test('the inbox hides and finds conversations, polls only while unlocked, and closes with its switch', async ({
  page,
  devnet,
}) => {
  const { zun } = devnet.world.chains;
  register(zun, alice);
  write(zun, bob, alice, 'From Bob');
  write(zun, carol, alice, 'From Carol');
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
  expect(await visibleFaults(page)).toEqual([]);

  write(zun, bob, alice, 'By the poll');
  await page.clock.fastForward('00:31');
  await expect(row('By the poll')).toBeVisible();

  await page.clock.fastForward('06:00');
  await expect(page.getByText('Enter your PIN to unlock')).toBeVisible();
  write(zun, bob, alice, 'While locked');
  await typePin(page);
  await row('3 unread, While locked').click();
  await expect(page.getByText("hasn't enabled encrypted messaging yet")).toBeVisible();
  await expect(composer(page)).not.toBeEditable();

  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Experimental Features' }).click();
  await page.getByRole('switch', { name: 'Encrypted Messaging' }).click();
  await expect(page.getByLabel('Received: While locked')).not.toBeAttached();
});
