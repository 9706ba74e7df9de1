import { people } from '~/devnet/seed/inhabitants';
import { layoutIsLoaded } from './layout';
import { Phone } from './Phone';

export const PIN = '123456';

const phones: Phone[] = [];
afterEach(() => phones.splice(0).forEach((phone) => phone.endApp()));

/** A phone on which somebody has just imported Alice's account. */
export async function createWallet(
  os: Phone['os'],
  devnet: string,
  fontScale?: number,
): Promise<Phone> {
  await layoutIsLoaded;
  const phone = new Phone(os, devnet, fontScale);
  phones.push(phone);
  await phone.tap('Import Account');
  await phone.type('Word 1', people.alice.mnemonic);
  await phone.find(people.alice.mnemonic.split(' ').at(-1)!); // suggested once the focus has moved to the last word
  await phone.tap('Import Account');
  await choosePin(phone);
  return phone;
}

export async function choosePin(phone: Phone): Promise<void> {
  await phone.type('Create 6-digit PIN', PIN);
  await phone.type('Confirm PIN', PIN);
  await phone.tap('Complete Setup');
  await phone.find(/^aUSDC/);
}
