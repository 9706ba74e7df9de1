import { person } from '~/devnet/people';
import { nameWithAddress } from './accountName';

const { address } = person('savings');
const short = `${address.slice(0, 6)}...${address.slice(-4)}`;

test.each([
  ['Savings', `Savings (${short})`],
  [`Savings (${address.slice(0, 4)})`, `Savings (${short})`],
  ['Savings (old)', `Savings (old) (${short})`],
  [undefined, short],
])('in a question about a key, the account %s is called %s', (label, name) => {
  expect(nameWithAddress({ label, address })).toBe(name);
});
