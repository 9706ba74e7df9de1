import type { Page } from '@playwright/test';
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

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

const forms = {
  payment: {
    open: (page: Page) => press(page, 'Send'),
    async begin(page: Page) {
      await field(page, 'Recipient Address or Name').fill(bob.address);
      return field(page, 'Recipient Address or Name');
    },
  },
  swap: {
    async open(page: Page) {
      await press(page, 'Open menu');
      await press(page, 'Swap Tokens');
      // The account can be changed from now on
      await expect(page.getByRole('radio', { name: 'Algorand' })).toBeEnabled();
    },
    async begin(page: Page) {
      await press(page, 'Token to pay with: Select');
      await press(page, /ID: 40300001(,|$)/);
      await field(page, 'Amount to pay').fill('3');
      return field(page, 'Amount to pay');
    },
  },
};

for (const [name, { open, begin }] of Object.entries(forms)) {
  test(`a ${name} still leaves the account with which it was begun after a look at another one’s chat`, async ({
    page,
    devnet,
  }) => {
    const { zun } = devnet.world.chains;
    for (const who of [alice, bob]) registerMessagingKey(zun, who);
    await allowNotifications(page);
    await importMessenger(page, alice);
    await page.getByRole('switch', { name: 'DEX Swapping' }).click();
    await waitForSubscription(devnet, alice.address);
    await page.getByRole('tab', { name: 'Home' }).click();
    await addAccount(page, carol.mnemonic);

    const payer = page.getByRole('button', { name: /^Account selector/ }).filter({ visible: true });
    await open(page);
    await payer.last().click();
    await page.getByRole('button', { name: /36E677...4J5E$/ }).click();
    const entered = await begin(page);
    const text = await entered.inputValue();

    sendMessages(zun, bob, alice, 'Meet me at the harbour');
    await tapNotification(page, 'New message');
    await authorise(page);
    await expect(page.getByRole('button', { name: /^Received: Meet me/ })).toBeVisible();
    await page.getByRole('tab', { name: 'Home' }).click();
    await expect(payer).toHaveAccessibleName(/Imported Account/); // Alice's is the main account
    await expect(entered).toHaveValue(text);
  });
}
