import { setTimeout as wait } from 'node:timers/promises';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { startDApp } from '~/devnet/walletconnect/dApps';
import { TipJar } from '~/devnet/walletconnect/TipJar';
import type { Phone } from './Phone';
import { choosePin, createWallet, PIN } from './wallet';

let devnet: Devnet;
beforeAll(async () => void (devnet = await startDevnet()));
afterAll(() => devnet.close());

test('a backup is restored, and the wallet opens again after each restart', async () => {
  const phone = await createWallet('ios', devnet.url);
  await phone.tap(/^Settings/);
  await phone.tap('Backup Wallet');
  await phone.tap('Create Backup');
  await phone.type('Password', 'Correct horse 7');
  await phone.type('Confirm password', 'Correct horse 7');
  await phone.tap('Create Backup');
  await phone.typePin(PIN);
  await phone.tap('Save to Device');
  await phone.answer('OK');
  await phone.tap('Done');

  await phone.tap('Restore from Backup');
  await phone.tap('Select Backup File');
  await phone.type('Password', 'Correct horse 7');
  await phone.tap('Decrypt');
  await phone.tap('Restore');
  await phone.answer('OK'); // restarts the app
  await choosePin(phone);

  phone.restart();
  await phone.typePin(PIN);
  await phone.find(/^aUSDC/);
});

test('a dApp with an endless address does not block the phone', async () => {
  const phone = await createWallet('android', devnet.url);
  const url = `https://example.org/${' '.repeat(600_000)}x`;
  const dApp = await startDApp(2, devnet.url, { metadata: { url } });
  await phone.openLink(dApp.link);
  await phone.find('Connect');
  await dApp.close();
});

async function connect(phone: Phone, tipJar: TipJar, version: 1 | 2): Promise<void> {
  await tipJar.connect(version, devnet.url);
  await phone.openLink(tipJar.link!);
  await phone.read('Connect');
  await phone.tap('Connect');
  await phone.answer('OK');
  while (!tipJar.account) await tipJar.waitForStatusAfter(tipJar.statusVersion);
}

async function giveTip(phone: Phone, tipJar: TipJar): Promise<void> {
  const tip = tipJar.askForTip(devnet.world.chains.zun);
  await phone.read('Sign');
  await phone.tap('Sign');
  await phone.typePin(PIN);
  await tip;
  expect(tipJar.status).toMatch(/^Thank you!/);
}

test('dApps of both versions get a signature', async () => {
  const phone = await createWallet('android', devnet.url);
  const tipJar = new TipJar();
  for (const version of [1, 2] as const) {
    await connect(phone, tipJar, version);
    await giveTip(phone, tipJar);
  }
  await tipJar.disconnect();
});

test('a dApp stays connected if the keychain cannot be read when the app starts', async () => {
  const phone = await createWallet('ios', devnet.url);
  const tipJar = new TipJar();
  await connect(phone, tipJar, 2);
  const reading = jest.spyOn(phone.storage.secrets, 'get').mockImplementation(() => {
    throw new Error('User interaction is not allowed.');
  });
  phone.restart();
  await phone.find('Your wallet stays locked');
  reading.mockRestore();
  await phone.typePin(PIN);
  await giveTip(phone, tipJar);
  await tipJar.disconnect();
});

test('on a low screen, an owner with a fingerprint can unlock with the PIN', async () => {
  const phone = await createWallet('android', devnet.url);
  phone.hasFingerprint = true;
  await phone.tap(/^Settings/);
  await phone.tap('Security Settings');
  await phone.switchOn('Biometric Authentication');
  await phone.answer('OK');
  phone.restart();
  await phone.find('Use Biometric');
  await phone.typePin(PIN);
  await phone.find(/^aUSDC/);
});

test('an account can be added while the keyboard is open for a payment', async () => {
  const phone = await createWallet('ios', devnet.url);
  await phone.tap('Send');
  await phone.type('Recipient Address or Name', 'bob.zun');
  await phone.tap(/^Account selector/);
  await phone.tap('Add account');
  await phone.tap('Add Watch Account');
  await phone.find(/Watch accounts allow/);
});

test('the question for notifications does not come while somebody types a PIN', async () => {
  const phone = await createWallet('android', devnet.url);
  const setting = Promise.withResolvers<void>();
  phone.notifications.settingIsRead = setting.promise;
  phone.restart();
  await phone.typePin(PIN);
  await phone.tap(/^Settings/);
  await phone.tap('Show Recovery Phrase');
  await phone.answer('Continue');
  await phone.tap('1');
  setting.resolve();
  await phone.tap('2');
  expect(phone.notifications.wereAskedFor).toBe(false);
  await phone.tap('Cancel');
  while (!phone.notifications.wereAskedFor) await wait(20);
});

/** Opens screens from this one and returns from each. A touch fails if there was no room for something. */
async function visit(phone: Phone, screens: Record<string, string | RegExp>): Promise<void> {
  for (const [button, content] of Object.entries(screens)) {
    await phone.tap(new RegExp(button));
    await phone.find(content);
    await phone.tap('Go back');
  }
}

const holdings = { '^aUSDC': 'Balances by Network', History: /^Received/ };
const security = { 'Security Settings': 'Auto-Lock Timeout' };

test('all texts and buttons of the main screens have room', async () => {
  const phone = await createWallet('android', devnet.url);
  await visit(phone, {
    ...holdings,
    'Account information': 'Account Age',
    Receive: /Tap to copy/,
    'tokens to claim': /^Stardust from/,
  });
  await phone.tap('Friends');
  await visit(phone, { 'My Profile': 'alice.zun' });
  await phone.tap('NFTs');
  await visit(phone, { '^Harbour Lights #2': 'Token Information' });
  await phone.tap('Settings');
  await visit(phone, {
    ...security,
    'Push Notifications': 'Transactions',
    'Air-gapped Signing': /Current Mode/,
  });
});

test('large text has room, too', async () => {
  const phone = await createWallet('ios', devnet.url, 2);
  await visit(phone, holdings);
  await phone.tap(/^NFTs/);
  await visit(phone, { '^Harbour Lights #2': 'Token Information' });
  await phone.tap(/^Settings/);
  await visit(phone, security);
});

test('the largest text of an iPhone has room on the home screen, in lists and on the keys of the lock screen', async () => {
  const phone = await createWallet('ios', devnet.url, 3.57);
  await visit(phone, { 'Account information': /^aUSDC \(/ });
  await phone.tap(/^Settings/);
  await visit(phone, { 'Restore from Backup': 'How to Restore' });
  phone.restart();
  await phone.typePin(PIN);
});
