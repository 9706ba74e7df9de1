import { person } from '../../../devnet/people.ts';
import { registerMessagingKey, sendMessages } from '../../support/referenceMessenger.ts';
import { authorise, importMessenger } from '../support/messages.ts';
import {
  allowNotifications,
  tapNotification,
  waitForSubscription,
} from '../support/notifications.ts';
import { addAccount, expect, test } from '../support/wallet.ts';

const [alice, bob, carol] = [person('alice'), person('bob'), person('carol')];

test('a payment still leaves the account with which it was begun after a look at another one’s chat', async ({
  page,
  devnet,
}) => {
  const { zun } = devnet.world.chains;
  for (const who of [alice, bob]) registerMessagingKey(zun, who);
  await allowNotifications(page);
  await importMessenger(page, alice);
  await waitForSubscription(devnet, alice.address);
  await page.getByRole('tab', { name: 'Home' }).click();
  await addAccount(page, carol.mnemonic);

  const payer = page.getByRole('button', { name: /^Account selector/ }).filter({ visible: true });
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await payer.last().click();
  await page.getByRole('button', { name: /36E677...4J5E$/ }).click();
  await page.getByLabel('Recipient Address or Name').fill(bob.address);

  sendMessages(zun, bob, alice, 'Meet me at the harbour');
  await tapNotification(page, 'New message');
  await authorise(page);
  await expect(page.getByRole('button', { name: /^Received: Meet me/ })).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(payer).toContainText('36E677...4J5E');
});
