import { person } from '~/devnet/people';
import { readPairing } from './readPairing';

const account = { addr: person('alice').address, pk: '00'.repeat(32), label: 'Cold' };
const pairing = {
  v: 1,
  t: 'pair',
  dev: 'zun-signer-1',
  name: 'Old phone',
  accts: [account],
  ts: 1,
};
const read = (changes: object) => readPairing(JSON.stringify({ ...pairing, ...changes }));

test('reads a pairing code, with or without names', () => {
  expect(read({}).pairing).toEqual(pairing);
  expect(read({ accts: [account, account] }).pairing).toEqual(pairing); // each account once
  expect(read({ name: undefined, accts: [{ addr: account.addr }] }).refusal).toBeUndefined();
});

test('names are reduced to one line, and removed if they look like an address', () => {
  const label = `${account.addr.slice(0, 6)}...${account.addr.slice(-4)}`;
  const { pairing: found } = read({ name: 'Old\nphone', accts: [{ ...account, label }] });
  expect(found).toMatchObject({ name: 'Old phone', accts: [{ label: undefined }] });
});

test.each([
  { accts: [{ ...account, label: 7 }] },
  { accts: [{ ...account, pk: {} }] },
  { accts: [{ ...account, addr: [account.addr] }] },
  { accts: [null] },
  { accts: 'all' },
  { name: { first: 'Old' } },
  { dev: 7 },
  { dev: undefined },
])('a code with %j is rejected', (changes) => {
  expect(read(changes).refusal).toEqual([
    'Invalid QR Code',
    expect.stringContaining('Could not read'),
  ]);
});

test('a code that pairs no accounts is rejected with the reason', () => {
  expect(read({ accts: [] }).refusal).toEqual([
    'Invalid Pairing',
    'No accounts found in the pairing data.',
  ]);
  expect(read({ t: 'req' }).refusal).toEqual([
    'Invalid QR Code',
    'This QR code is not an air-gapped signer pairing code.',
  ]);
  expect(readPairing('text').refusal?.[0]).toBe('Invalid QR Code');
});
