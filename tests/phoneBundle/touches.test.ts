import { setTimeout as wait } from 'node:timers/promises';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { people } from '~/devnet/seed/inhabitants';
import { TipJar } from '~/devnet/walletconnect/TipJar';
import type { Phone } from './Phone';
import { createWallet, PIN } from './wallet';

let devnet: Devnet;
beforeAll(async () => void (devnet = await startDevnet()));
afterAll(() => devnet.close());

/** Many people choose this text size. */
const LARGE_TEXT = 1.3;

async function enterPayment(phone: Phone): Promise<void> {
  await phone.tap('Send');
  await phone.type('Recipient Address or Name', people.dave.address);
  await phone.type(/^Amount/, '1.5');
  await phone.find(/^Total: 1.501/);
  await phone.tap('Send Transaction');
  await phone.find('Confirm & Send');
}

// Android doesn't report the end of the last touch, as the lock screen's window has closed
test('the first tap after unlocking works', async () => {
  const phone = await createWallet('android', devnet.url);
  await phone.leave();
  await phone.comeBack(5 * 60_000);
  await phone.typePin(PIN);
  await phone.tap('Send');
  await phone.find('Recipient Address or Name');
});

test('after a wrong PIN, the right one shows the recovery phrase', async () => {
  const phone = await createWallet('android', devnet.url, LARGE_TEXT);
  await phone.tap('Settings');
  await phone.tap('Show Recovery Phrase');
  await phone.answer('Continue');
  await phone.typePin('654321');
  await phone.answer('OK');
  await phone.typePin(PIN);
  await phone.tap('Reveal');
  for (const word of people.alice.mnemonic.split(' ')) await phone.find(word);
});

test('a payment arrives, and the first tap after it works', async () => {
  const getBalance = () => devnet.world.chains.zun.ledger.balance(people.dave.address);
  const before = getBalance();
  const phone = await createWallet('android', devnet.url);
  await enterPayment(phone);
  await phone.tap('Confirm & Send');
  await phone.typePin(PIN);
  await phone.find('Transaction Sent!');
  expect(getBalance() - before).toBe(1_500_000n);
  await phone.tap('Back to Home');
  await phone.waitUntilGone('Transaction Sent!');
});

test('a tab also opens if the finger stays on its button for long', async () => {
  const phone = await createWallet('ios', devnet.url);
  const finger = await phone.touch('Settings');
  await wait(1_000);
  await phone.release(finger);
  await phone.find('Show Recovery Phrase');
});

test('a double tap on the round button leaves the menu open', async () => {
  const phone = await createWallet('android', devnet.url);
  const first = await phone.touch('Open menu');
  await phone.release(first);
  await phone.release(await phone.touch('Close menu', first));
  await phone.tap('Receive Tokens');
  await phone.find(/Tap to copy/);
});

// iPhones report the end of both touches only once
test('after two fingers were lifted together, the first tap after typing works', async () => {
  const phone = await createWallet('ios', devnet.url);
  await phone.release(await phone.touch('Assets'), await phone.touch('Assets'));
  await enterPayment(phone);
});

test('a finger that was about to touch something else signs nothing for a dApp', async () => {
  const phone = await createWallet('android', devnet.url);
  const tipJar = new TipJar();
  await tipJar.connect(2, devnet.url);
  await phone.openLink(tipJar.link!);
  await phone.read('Connect');
  await phone.tap('Connect');
  await phone.answer('OK');
  while (!tipJar.account) await tipJar.waitForStatusAfter(tipJar.statusVersion);

  await phone.tap('History');
  const tip = tipJar.askForTip(devnet.world.chains.zun);
  await phone.tapUnread('Sign');
  await phone.leave(); // the request could also have come now
  await phone.comeBack(20_000);
  await phone.tapUnread('Sign');
  await phone.leave();
  await phone.comeBack(5 * 60_000);
  await phone.read(/^0 of 6 digits entered$/);
  await phone.typePin(PIN);
  await phone.tapUnread('Sign');
  await phone.read('Reject');
  await phone.tap('Reject');
  await tip;
  expect(tipJar.status).toMatch(/reject/i);
  await tipJar.disconnect();
});
