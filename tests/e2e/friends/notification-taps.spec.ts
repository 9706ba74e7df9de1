import type { Page } from '@playwright/test';
import { person } from '../../../devnet/people.ts';
import { registerMessagingKey, sendMessages } from '../../support/referenceMessenger.ts';
import { authorise, importMessenger } from '../support/messages.ts';
import {
  allowNotifications,
  openAppFromNotification,
  systemNotification,
  tapNotification,
  waitForSubscription,
} from '../support/notifications.ts';
import { expect, test, typePin } from '../support/wallet.ts';

const [alice, bob] = [person('alice'), person('bob')];
const TEXT = 'Meet me at the harbour';

const lockScreen = (page: Page) => page.getByText('Enter your PIN to unlock');

async function expectChat(page: Page) {
  await authorise(page);
  await expect(page.getByRole('button', { name: `Received: ${TEXT},` })).toBeVisible();
}

test.beforeEach(async ({ page, devnet }) => {
  for (const who of [alice, bob]) registerMessagingKey(devnet.world.chains.zun, who);
  await page.clock.install();
  await allowNotifications(page);
  await importMessenger(page, alice);
  await waitForSubscription(devnet, alice.address);
});

test('a tap on a notification opens the chat, and the notification does not contain the text', async ({
  page,
  devnet,
}) => {
  sendMessages(devnet.world.chains.zun, bob, alice, TEXT);
  await expect(systemNotification(page)).toContainText('New message');
  expect(JSON.stringify(devnet.world.backend.push.sent)).not.toMatch(/harbour|zun-msg/);
  await tapNotification(page, 'New message');
  await expectChat(page);
});

test('a tap while the app is locked opens the chat after unlocking', async ({ page, devnet }) => {
  await page.clock.fastForward('06:00');
  await expect(lockScreen(page)).toBeVisible();
  sendMessages(devnet.world.chains.zun, bob, alice, TEXT);
  await tapNotification(page, 'New message');
  await expect(lockScreen(page)).toBeVisible();
  await typePin(page);
  await expectChat(page);
});

test('a tap while the app is closed opens the chat after unlocking', async ({ page, devnet }) => {
  await page.goto('about:blank');
  sendMessages(devnet.world.chains.zun, bob, alice, TEXT);
  await openAppFromNotification(page, devnet, 'New message');
  await expect(lockScreen(page)).toBeVisible();
  await typePin(page);
  await expectChat(page);
});
