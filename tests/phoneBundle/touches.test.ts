import { type Devnet, startDevnet } from '~/devnet/devnet';
import { people } from '~/devnet/seed/inhabitants';
import { Phone } from './Phone';

const PIN = '123456';
let devnet: Devnet;

beforeAll(async () => {
  devnet = await startDevnet();
}, 600_000);
afterAll(() => devnet.close());

async function createWallet(os: Phone['os']): Promise<Phone> {
  const phone = new Phone(os, devnet.url);
  await phone.tap('Import Account');
  await phone.type('Word 1', people.alice.mnemonic);
  await phone.tap('Import Account');
  await phone.type('Create 6-digit PIN', PIN);
  await phone.type('Confirm PIN', PIN);
  await phone.tap('Complete Setup');
  await phone.find(/^aUSDC/);
  return phone;
}

test('the first tap after unlocking works', async () => {
  const phone = await createWallet('android');
  await phone.leave();
  await phone.comeBack(5 * 60_000);
  await phone.find('Wallet Locked');
  await phone.typePin(PIN);
  await phone.tap('Send');
  await phone.find('Recipient Address or Name');
});

test('after a wrong PIN, the right one shows the recovery phrase', async () => {
  const phone = await createWallet('android');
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
  const phone = await createWallet('android');
  await phone.tap('Send');
  await phone.type('Recipient Address or Name', people.dave.address);
  await phone.type(/^Amount/, '1.5');
  await phone.find(/^Total: 1.501/);
  await phone.tap('Send Transaction');
  await phone.tap('Confirm & Send');
  await phone.find('Authenticate');
  await phone.typePin(PIN);
  await phone.find('Transaction Sent!');
  expect(getBalance() - before).toBe(1_500_000n);
  await phone.tap('Back to Home');
  await phone.waitUntilGone('Transaction Sent!');
});

test('on an iPhone, the first tap after typing works, even if two fingers were lifted at once before', async () => {
  const phone = await createWallet('ios');
  await phone.release(await phone.touch('Assets'), await phone.touch('Assets'));
  await phone.tap('Send');
  await phone.type('Recipient Address or Name', people.dave.address);
  await phone.type(/^Amount/, '1.5');
  await phone.tap('Send Transaction');
  await phone.find('Confirm & Send');
});
