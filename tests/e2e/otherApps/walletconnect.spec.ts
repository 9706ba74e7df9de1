import type { Page } from '@playwright/test';
import { assignGroupID, decodeSignedTransaction, mnemonicToSecretKey } from 'algosdk';
import { transaction } from '../../../devnet/actions.ts';
import { createToken, mintToken } from '../../../devnet/contractActions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import {
  requestSignatures,
  connect,
  decodeSigned,
  toRequestEntry,
  openLink,
  payment,
  press,
  storedRequests,
  test,
} from '../support/dApps.ts';
import { currentRoute } from '../support/reactInternals.ts';
import { ledgerRecord } from '../support/ledgerRecord.ts';
import { storeAccounts } from '../support/storeAccounts.ts';
import { navigationState, storedTexts } from '../support/traces.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, importWallet, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;
const REJECTED = 'User rejected the request';

const shows = (page: Page, text: string) => expect(page.getByText(text).first()).toBeVisible();

async function sign(page: Page) {
  await press(page, 'Sign');
  await typePin(page);
}

async function openConnections(page: Page) {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, 'Connected dApps');
}

/** Simulates a phone's back gesture, with the navigation object from React's internal tree. */
const goBack = (page: Page) =>
  page.getByRole('button', { name: 'Reject' }).evaluate((element) => {
    type Fiber = { return: Fiber; memoizedProps?: { navigation?: { goBack(): void } } };
    const note = Object.keys(element).find((key) => key.startsWith('__reactFiber$'))!;
    let fiber = (element as unknown as Record<string, Fiber>)[note]!;
    while (!fiber.memoizedProps?.navigation) fiber = fiber.return;
    fiber.memoizedProps.navigation.goBack();
  });

test.beforeEach(({ page }) => importWallet(page, alice.mnemonic));

for (const version of [1, 2] as const) {
  test.describe(`version ${version}`, () => {
    test('a dApp connects, gets its part of a group signed, then a rejection, and is disconnected', async ({
      page,
      devnet,
      newDApp,
    }) => {
      const { zun } = devnet.world.chains;
      const dApp = await newDApp(version);
      await openLink(page, dApp);
      await shows(page, 'Tip Jar');
      const key = /key=(\w+)/i.exec(dApp.link)![1]!;
      expect(await navigationState(page)).not.toContain(key);
      await press(page, 'Deselect All');
      await expect(page.getByRole('button', { name: 'Connect', exact: true })).toBeDisabled();
      await page.getByRole('switch').click();
      await press(page, 'Connect');
      expect(await dApp.approval).toEqual([alice.address]);

      // dApps send requests immediately: the request opens below the dialog and stays open
      const before = zun.ledger.balance(carol.address);
      const [his, hers] = assignGroupID([payment(zun, 1, bob.address), payment(zun, 1_250_000)]);
      const signing = requestSignatures(dApp, toRequestEntry(his!), toRequestEntry(hers!));
      await shows(page, '1.250000 ZUN');
      await press(page, 'OK');
      await sign(page);
      const [unsigned, signed] = await signing;
      expect(unsigned).toBeNull();
      const byBob = decodeSignedTransaction(his!.signTxn(mnemonicToSecretKey(bob.mnemonic).sk));
      zun.submit([byBob, decodeSigned(signed!)]);
      expect(zun.ledger.balance(carol.address)).toBe(before + 1_250_001n);
      await shows(page, 'You can now return to the dApp.');

      const refusal = requestSignatures(dApp, toRequestEntry(payment(zun, 2)));
      await press(page, 'Reject');
      expect(await refusal).toBe(REJECTED);

      await openConnections(page);
      await shows(page, 'Expires: 6d 23h');
      expect(await storedTexts(page)).not.toContain(key);
      await press(page, 'Disconnect “Tip Jar”');
      await press(page, 'Disconnect');
      await dApp.ended;
      await press(page, 'OK');
      await shows(page, 'No Connected dApps');
    });

    test('a rejected dApp is notified, and the request of a dApp that disconnects is closed', async ({
      page,
      devnet,
      newDApp,
    }) => {
      const refused = await newDApp(version);
      await openLink(page, refused);
      await press(page, 'Reject');
      await expect(refused.approval).rejects.toMatchObject({ message: /rejected/ });

      const dApp = await connect(page, await newDApp(version));
      await openConnections(page);
      void requestSignatures(dApp, toRequestEntry(payment(devnet.world.chains.zun, 1)));
      await shows(page, 'WalletConnect Request');
      await dApp.disconnect();
      await shows(page, 'Request Closed');
      await shows(page, 'No Connected dApps');
    });

    test('people go back to a dApp without a decision, and open its link again or a new one', async ({
      page,
      devnet,
      newDApp,
    }) => {
      const named = (name: string) => newDApp(version, { metadata: { name } });
      await openLink(page, await named('First'));
      await shows(page, '“First”');
      const dApp = await named('Second');
      const link = encodeURIComponent(dApp.link.replace('wc:', 'wc://')); // as an Android app writes it
      await openLink(page, { link: `https://www.zun-wallet.test/wc?uri=${link}` });
      await shows(page, '“Second”');
      await press(page, 'Deselect All');
      await openLink(page, dApp);
      await press(page, 'Connect'); // the new proposal's
      await openLink(page, dApp);
      await press(page, 'OK');
      await shows(page, 'Expires: 6d 23h');
      expect(await dApp.approval).toEqual([alice.address]);

      await openLink(page, await named('Third'));
      await shows(page, '“Third”');
      await openLink(page, { link: 'algorand://' }); // shows the wallet as it was left
      await expect(page).toHaveURL(/\/$/);
      await press(page, 'Deselect All');
      await expect(page.getByRole('button', { name: 'Connect', exact: true })).toBeDisabled();
      const refusal = requestSignatures(dApp, toRequestEntry(payment(devnet.world.chains.zun, 1)));
      // For a request, dApps only open the wallet
      const [connection] = dApp.link.split('?');
      const request = version === 1 ? connection! : 'wc:t@2/wc?requestId=1&sessionTopic=t';
      await openLink(page, { link: request });
      await shows(page, 'WalletConnect Request');
      await press(page, 'Reject');
      expect(await refusal).toBe(REJECTED);
      await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
    });

    test('whoever unlocks the wallet is told that a request was closed while it was locked', async ({
      page,
      devnet,
      newDApp,
    }) => {
      const dApp = await connect(page, await newDApp(version));
      void requestSignatures(dApp, toRequestEntry(payment(devnet.world.chains.zun, 1)));
      await shows(page, 'WalletConnect Request');
      await expect.poll(() => storedRequests(page)).toBe(1);
      await page.reload();
      await shows(page, 'Enter your PIN to unlock');
      await expect(page.getByRole('button', { name: 'Sign', includeHidden: true })).toBeAttached();
      await dApp.disconnect();
      await expect.poll(() => storedRequests(page)).toBe(0);
      const message = page.getByText('Request Closed');
      await expect(message).not.toBeInViewport();
      await typePin(page);
      await expect(message).toBeInViewport();
    });

    test('several requests are shown in order, even after a restart', async ({
      page,
      devnet,
      newDApp,
    }) => {
      const { zun } = devnet.world.chains;
      const dApp = await connect(page, await newDApp(version));
      const payments = [1, 2, 3].map((coins) => toRequestEntry(payment(zun, coins * 1_000_000)));
      const [first, second, third] = payments.map((payment) => requestSignatures(dApp, payment));
      await shows(page, '1.000000 ZUN');
      await expect.poll(() => storedRequests(page)).toBe(3);
      await page.reload();
      await shows(page, 'Enter your PIN to unlock');
      await expect(page.getByRole('button', { name: 'Sign', exact: true })).toBeHidden();
      await typePin(page);

      await shows(page, '1.000000 ZUN');
      await sign(page);
      zun.submit((await first!).map(decodeSigned));
      await shows(page, '2.000000 ZUN');
      await expect(page.getByText('2 more requests pending')).toBeInViewport();
      await press(page, 'Reject');
      await shows(page, '3.000000 ZUN');
      await press(page, 'Reject');
      expect([await second, await third]).toEqual([REJECTED, REJECTED]);

      await expect.poll(() => storedRequests(page)).toBe(0);

      // An old request would be shown before this one
      await page.reload();
      void requestSignatures(dApp, toRequestEntry(payment(zun, 4_000_000)));
      await typePin(page);
      await shows(page, '4.000000 ZUN');
    });

    test('a reset ends the connection', async ({ page, newDApp }) => {
      const dApp = await connect(page, await newDApp(version));
      await page.reload();
      for (let i = 0; i < 3; i++) {
        await typePin(page, '000000');
        await press(page, 'OK');
      }
      for (const name of ['Reset Application', 'Reset', 'Delete Everything'])
        await press(page, name);
      await dApp.ended;
    });
  });
}

test('requests that the connection does not allow get an error and can’t be signed', async ({
  page,
  devnet,
  newDApp,
}) => {
  const { zun, algorand } = devnet.world.chains;
  await storeAccounts(page, [ledgerRecord]);
  const dApp = await newDApp(2, { networks: ['zun'] });
  await openLink(page, dApp);
  await page.getByRole('switch', { name: ledgerRecord.label }).click();
  await press(page, 'Connect');
  await press(page, 'OK');
  await dApp.approval;

  for (const [forbidden, reason] of [
    [toRequestEntry(payment(zun, 1, ledgerRecord.address)), 'not for an account that is connected'],
    [{ ...toRequestEntry(payment(zun, 1)), signers: [] }, 'not for an account that is connected'],
    [toRequestEntry(payment(algorand, 1)), 'for a network that this dApp is not connected to'],
  ] as const) {
    expect(await requestSignatures(dApp, forbidden)).toContain(reason);
    await shows(page, reason);
    await expect(page.getByRole('button', { name: 'Sign', exact: true })).toBeHidden();
    await press(page, 'Close');
  }

  const unserved = dApp.request('algo_signData', []).catch((error) => error);
  await shows(page, 'ALGO_SIGNDATA');
  await expect(page.getByRole('button', { name: 'Sign', exact: true })).toBeDisabled();
  await press(page, 'Reject');
  expect(await unserved).toMatchObject({ code: 5001, message: REJECTED });
});

test('a new recovery phrase stays open when the tab changes, and requests and links wait until it is saved', async ({
  page,
  devnet,
  newDApp,
}) => {
  const dApp = await connect(page, await newDApp(2));
  await page.getByRole('button', { name: /^Account selector/ }).click();
  for (const name of ['Add account', 'Create New Account', 'Generate New Account'])
    await press(page, name);
  const words = page.getByLabel(/^\d+: [a-z]+$/);
  await expect(words).toHaveCount(25);
  const written = await words.allTextContents();
  for (const tab of ['Home', 'Settings']) await page.getByRole('tab', { name: tab }).click();
  await expect(words).toHaveText(written);

  const refusal = requestSignatures(
    dApp,
    toRequestEntry(payment(devnet.world.chains.zun, 1_000_000)),
  );
  await expect.poll(() => storedRequests(page)).toBe(1);
  await openLink(page, { link: `zun://${bob.address}?amount=2000000` });
  await press(page, "I've Saved My Recovery Phrase");
  await press(page, "Yes, I've Saved It");
  await shows(page, 'New account created successfully!');
  await press(page, 'OK');

  await shows(page, '1.000000 ZUN');
  await press(page, 'Reject');
  expect(await refusal).toBe(REJECTED);
  await expect(page.getByLabel(/^Amount/).filter({ visible: true })).toHaveValue('2');
});

test('a proposal waits for an open request, and going back rejects a request', async ({
  page,
  devnet,
  newDApp,
}) => {
  const { zun } = devnet.world.chains;
  const dApp = await connect(page, await newDApp(2));
  const signing = requestSignatures(dApp, toRequestEntry(payment(zun, 7)), {
    ...toRequestEntry(payment(zun, 8)),
    signers: [],
  });
  await shows(page, 'WalletConnect Request');
  const other = await newDApp(1);
  await openLink(page, other);
  await sign(page);
  expect(await signing).toEqual([expect.any(String), null]);
  await press(page, 'Connect');
  await press(page, 'OK');
  await other.approval;

  const left = requestSignatures(dApp, toRequestEntry(payment(zun, 9)));
  await shows(page, '0.000009 ZUN');
  await goBack(page);
  expect(await left).toBe(REJECTED);
});

test('a dApp that sends a new request after each rejection can be disconnected', async ({
  page,
  devnet,
  newDApp,
}) => {
  const dApp = await connect(page, await newDApp(1));
  for (let units = 1; units <= 5; units++) {
    const refusal = requestSignatures(
      dApp,
      toRequestEntry(payment(devnet.world.chains.zun, units)),
    );
    await shows(page, `0.00000${units} ZUN`);
    await press(page, 'Reject');
    expect(await refusal).toBe(REJECTED);
  }
  void requestSignatures(dApp, toRequestEntry(payment(devnet.world.chains.zun, 6)));
  await shows(page, '“Tip Jar” goes on sending requests.');
  await press(page, 'Disconnect');
  await dApp.ended;
  await expect(page.getByRole('button', { name: 'Reject' })).toHaveCount(0);
});

test('many warnings leave room for the transactions and the buttons', async ({
  page,
  devnet,
  newDApp,
}) => {
  await page.setViewportSize({ width: 320, height: 568 });
  const { zun } = devnet.world.chains;
  const calls = Array.from({ length: 20 }, (_, i) => {
    const token = createToken(zun, { name: '', symbol: `A gift for you ${i}`, decimals: 0 });
    mintToken(zun, token, alice.address, 1n);
    const appCallParams = { appIndex: token, onComplete: 0, appArgs: [Buffer.from('take')] };
    return transaction(zun, { type: 'appl', sender: alice.address, appCallParams } as never);
  });
  const dApp = await connect(page, await newDApp(2));
  void requestSignatures(dApp, ...calls.map(toRequestEntry));
  await expect(page.getByRole('alert')).toBeVisible(); // also if the calls could not be checked in time
  await expect(page.getByRole('button', { name: 'Reject' })).toBeInViewport();
  await expect(page.getByText('Zun Network')).toBeInViewport();
});

test('the proposal of a scanned code replaces the scanner', async ({ openPhone, newDApp }) => {
  const { page, showToCamera } = await openPhone();
  await importWallet(page, bob.mnemonic);
  const [refused, dApp] = [await newDApp(2), await newDApp(2)];
  await showToCamera([refused.link]);
  await press(page, 'Scan QR code');
  await press(page, 'Reject');
  await press(page, 'Scan QR code'); // the same code, to which nobody answers any more
  await shows(page, 'Connecting…');
  await showToCamera([dApp.link.replace('wc:', 'wc://')]);
  await press(page, 'Go back');
  await press(page, 'Connect');
  await press(page, 'OK');
  expect(await dApp.approval).toEqual([bob.address]);
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
});

test('a Ledger signs for a dApp', async ({ page, devnet, newDApp }) => {
  const { ledger: device, chains } = devnet.world;
  await storeAccounts(page, [ledgerRecord]);
  device.isOn = true;
  device.isLocked = false;
  device.open('Algorand');
  const dApp = await connect(page, await newDApp(2));
  const signing = requestSignatures(
    dApp,
    toRequestEntry(payment(chains.algorand, 5, ledgerRecord.address)),
  );
  await press(page, 'Sign');
  await expect.poll(() => device.hasPrompt, { timeout: 30_000 }).toBe(true);
  device.decide(true);
  const before = chains.algorand.ledger.balance(carol.address);
  chains.algorand.submit((await signing).map(decodeSigned));
  expect(chains.algorand.ledger.balance(carol.address)).toBe(before + 5n);
});

test('the WalletConnect library is loaded with the first link, and an unreachable relay shows an error', async ({
  page,
  devnet,
  newDApp,
}) => {
  const dApp = await newDApp(2);
  const loaded: string[] = [];
  page.on('request', (request) => loaded.push(request.url()));
  const hasLibrary = () => loaded.some((url) => url.includes('/library-'));
  await page.reload();
  await typePin(page);
  await openConnections(page);
  await shows(page, 'No Connected dApps');
  expect(hasLibrary()).toBe(false);

  const body = JSON.stringify({ path: '/wc/relay', kind: 'dropped' });
  await fetch(`${devnet.url}/control/faults`, { method: 'POST', body });
  await openLink(page, dApp);
  await shows(page, 'Connecting…');
  const failure = page.getByText('WalletConnect could not be reached');
  await expect(failure).toBeVisible({ timeout: 45_000 });
  expect(hasLibrary()).toBe(true);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await press(page, 'Close');
  await shows(page, 'No Connected dApps');
});

for (const version of [1, 2]) {
  test(`the sample dApp gets a payment through version ${version}`, async ({ page }) => {
    await press(page, 'Open menu');
    await page.getByLabel('Discover Zun').click();
    const frame = page.frameLocator('iframe');
    const choose = (name: string) => frame.getByText(name, { exact: true }).click();
    await choose('Connect an application');
    await choose(`Use WalletConnect ${version}`);
    await choose('Open in the wallet');
    await press(page, 'Connect');
    await press(page, 'OK');
    await choose('Tip 0.1 ZUN');
    await sign(page);
    await expect(frame.getByText('The tip is on the chain')).toBeVisible();
    await expect.poll(() => currentRoute(page)).toBe('Discover');
    await choose('Disconnect');
    await expect(frame.locator('body')).toContainText('Not connected.');
  });
}
