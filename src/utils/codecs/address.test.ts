import { Address, isValidAddress as sdkIsValid } from 'algosdk';

import { addressToPublicKey, encodeAddress, isValidAddress } from './address';

const key = Uint8Array.from({ length: 32 }, (_, i) => (i * 37 + 5) & 255);
const address = new Address(key).toString();

test('encodes and decodes as algosdk does', () => {
  expect(encodeAddress(key)).toBe(address);
  expect(addressToPublicKey(address)).toEqual(key);
});

test.each([
  ['an address', address, true],
  ['the zero address', new Address(new Uint8Array(32)).toString(), true],
  ['one letter changed', (address[0] === 'A' ? 'B' : 'A') + address.slice(1), false],
  ['lower case', address.toLowerCase(), false],
  ['one letter missing', address.slice(1), false],
  ['blanks around it', ` ${address} `, false],
  ['a letter outside the alphabet', `1${address.slice(1)}`, false],
  ['nothing', '', false],
])('%s', (_, text, valid) => {
  expect(isValidAddress(text)).toBe(valid);
  expect(sdkIsValid(text)).toBe(valid);
});

test('the unused bits of the last letter must be 0', () => {
  const last = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
  const twin = last[last.indexOf(address.at(-1)!) + 1];
  expect(isValidAddress(address.slice(0, -1) + twin)).toBe(false);
});
