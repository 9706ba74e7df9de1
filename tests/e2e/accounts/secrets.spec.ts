import type { Page } from '@playwright/test';
import { mnemonicToSecretKey } from 'algosdk';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { registerMessagingKey } from '../../support/referenceMessenger.ts';
import { requestSignatures, connect, toRequestEntry, payment, test } from '../support/dApps.ts';
import { lock } from '../support/reactInternals.ts';
import { composer } from '../support/messages.ts';
import {
  allowNotifications,
  systemNotification,
  waitForSubscription,
} from '../support/notifications.ts';
import { becomeSigner } from '../support/signerPhone.ts';
import { navigationState, getSecretForms, storedTexts, watchTraces } from '../support/traces.ts';
import { expect, importWallet, setUpPin, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;
const PIN = '739184'; // digits that appear nowhere else
const PASSWORD = 'Correct horse 7';
const MESSAGE = 'Lunch at noon?';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();
const shows = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

async function createWallet(page: Page): Promise<string> {
  await press(page, 'Create New Account');
  const words = page.getByLabel(/^\d+: [a-z]+$/);
  await expect(words).toHaveCount(25);
  const labels = await words.evaluateAll((cells) => cells.map((cell) => cell.ariaLabel!));
  await press(page, "I've Saved My Recovery Phrase");
  await press(page, "Yes, I've Saved It");
  await setUpPin(page, PIN);
  return labels.map((label) => label.split(' ')[1]).join(' ');
}

async function switchMessagingOn(page: Page) {
  await openTab(page, 'Settings');
  await press(page, 'Experimental Features');
  await page.getByRole('switch', { name: 'Encrypted Messaging' }).click();
  await press(page, 'Go back');
}

async function reset(page: Page) {
  await lock(page);
  for (let i = 0; i < 3; i++) {
    await typePin(page, '000000');
    await press(page, 'OK');
  }
  for (const name of ['Reset Application', 'Reset', 'Delete Everything', 'OK'])
    await press(page, name);
  await shows(page, 'Create New Account');
}

test('no secret is stored unencrypted, logged, sent or in the navigation state, and a reset deletes everything', async ({
  openPhone,
  newDApp,
  devnet,
}) => {
  test.slow(); // covers all features that handle secrets
  const { page, showToCamera } = await openPhone();
  const { backend, chains } = devnet.world;
  const traces = await watchTraces(page);
  await allowNotifications(page);
  // Notifications cover the buttons at the bottom
  await page.addLocatorHandler(systemNotification(page), (shown) =>
    shown.getByLabel('Dismiss notification').click(),
  );
  page.setDefaultTimeout(20_000);
  await page.goto('/');
  const phrase = await createWallet(page);
  const first = String(mnemonicToSecretKey(phrase).addr);

  await test.step('an account from a code', async () => {
    await showToCamera([alice.mnemonic]);
    await press(page, /^Account selector/);
    for (const name of ['Add account', 'Import via QR Code', 'Import Selected', 'Import', 'OK'])
      await press(page, name);
    await press(page, /^Account selector/);
    await press(page, new RegExp(`, ${alice.address.slice(0, 6)}`));
    await waitForSubscription(devnet, first);
  });

  await test.step('a payment', async () => {
    await press(page, 'Send');
    await page.getByLabel('Recipient Address or Name').fill(carol.address);
    await page.getByLabel(/^Amount/).fill('1');
    await press(page, 'Send Transaction');
    await press(page, 'Confirm & Send');
    await typePin(page, PIN);
    await press(page, 'Back to Home');
  });

  const dApps = [await newDApp(1), await newDApp(2)];
  await test.step('dApps of both versions', async () => {
    for (const dApp of dApps) {
      await connect(page, dApp);
      const signing = requestSignatures(dApp, toRequestEntry(payment(chains.zun, 1)));
      await press(page, 'Sign');
      await typePin(page, PIN);
      expect(await signing).toEqual([expect.any(String)]);
      await shows(page, 'You can now return to the dApp.');
    }
  });

  await test.step('a message to a friend', async () => {
    registerMessagingKey(chains.zun, bob);
    await switchMessagingOn(page);
    await openTab(page, 'Friends');
    await page.getByLabel('Search friends').fill('bob');
    for (const name of [
      'Search Ilumo for "bob"',
      'Add bob.zun',
      'View Profile',
      'Message',
      'Enable',
    ])
      await press(page, name);
    await typePin(page, PIN);
    await expect(page.getByText('Enable Messaging')).toBeHidden();
    await composer(page).fill(MESSAGE);
    await press(page, 'Send message');
    await typePin(page, PIN);
    await expect(page.getByRole('button', { name: `Sent: ${MESSAGE},` }).first()).toBeEnabled();
  });

  await test.step('a backup', async () => {
    await openTab(page, 'Settings');
    await press(page, 'Backup Wallet');
    await press(page, 'Create Backup');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await page.getByLabel('Confirm password').fill(PASSWORD);
    await press(page, 'Create Backup');
    await typePin(page, PIN);
    await shows(page, 'Backup Created');
  });

  const connectionKeys = dApps.map(({ link }) => /key=(\w+)/i.exec(link)![1]!);
  const secrets = [
    ...getSecretForms(phrase, PIN),
    ...getSecretForms(alice.mnemonic, PIN),
    ...connectionKeys,
    PASSWORD,
    MESSAGE,
  ];
  const seen = await traces();
  for (const known of ['"name":"AccountImportPreview"', 'services initialized', first])
    expect(seen).toContain(known); // proves that the traces are complete
  expect(secrets.filter((secret) => seen.includes(secret))).toEqual([]);

  await reset(page);
  await Promise.all(dApps.map(({ ended }) => ended));
  const known = [first, alice.address, bob.address, carol.address, 'bob.zun', 'Tip Jar', MESSAGE];
  const left = async () => {
    const texts = (await storedTexts(page)) + (await navigationState(page));
    return known.filter((text) => texts.includes(text));
  };
  await expect.poll(left).toEqual([]);
  await expect
    .poll(() => [
      backend.rows.account_subscriptions,
      backend.rows.push_tokens.filter((row) => row.is_valid),
    ])
    .toEqual([[], []]);

  // Data that is still in memory would be stored again with the next wallet
  await createWallet(page);
  await openTab(page, 'Friends');
  await shows(page, 'No friends yet');
  await openTab(page, 'Settings');
  await press(page, 'Connected dApps');
  await shows(page, 'No Connected dApps');
  expect(await left()).toEqual([]);
});

test('in signer mode the app starts no network services and sends no requests', async ({
  openPhone,
  newDApp,
  devnet,
}) => {
  const phone = await openPhone();
  const { page } = phone;
  await allowNotifications(page);
  await importWallet(page, alice.mnemonic);
  await waitForSubscription(devnet, alice.address);
  for (const version of [1, 2] as const) await connect(page, await newDApp(version));
  await switchMessagingOn(page);
  await becomeSigner(phone, devnet.url);
  await page.unrouteAll();
  await page.goto('about:blank');

  const asked = new Set<string>();
  const note = (url: string) => asked.add(new URL(url).pathname);
  page.on('request', (request) => request.url().startsWith(devnet.url) && note(request.url()));
  page.on('websocket', (socket) => note(socket.url()));
  const started = page.waitForEvent('console', (line) =>
    line.text().startsWith('Ledger transport'),
  );
  await page.goto(`/#link=${encodeURIComponent((await newDApp(2)).link)}`);
  await typePin(page);
  await started; // the last step of the start-up
  await shows(page, 'Signing Accounts (1)');
  await openTab(page, 'Settings');
  for (const [opener, text, closer] of [
    [/^Account selector/, 'Select Account', 'Close'],
    [/^Current Network/, 'Networks', 'Close'],
  ] as const) {
    await press(page, opener);
    await shows(page, text);
    await press(page, closer);
  }
  for (const [row, text] of [
    ['Connected dApps', 'No Connected dApps'],
    ['Push Notifications', 'A signer stays offline'],
    ['About Zun Wallet', 'Version'],
  ] as const) {
    await press(page, row);
    await shows(page, text);
    await press(page, 'Go back');
  }
  // The Ledger's connection replaces a USB cable and doesn't count as network
  expect([...asked].filter((path) => !path.startsWith('/ledger'))).toEqual([]);
});
