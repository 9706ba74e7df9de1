import { formatSessionExpiry, sanitizeMetadata } from './sessions';

test.each([
  [-1, 'Expired'],
  [0, '0m'],
  [3599, '59m'],
  [3600, '1h'],
  [25 * 3600, '1d 1h'],
])('the remaining time of a session with %d seconds left is shown as %s', (seconds, text) => {
  jest.spyOn(Date, 'now').mockReturnValue(1_000_000);
  expect(formatSessionExpiry(1000 + seconds)).toBe(text);
});

test.each([
  ['Verified by Zun Wallet', 'Verified', { name: '“Verified by Zun Wallet”', url: '“Verified”' }],
  ['Tip Jar', 'https://tip.jar/?for=you', { name: '“Tip Jar”', url: 'https://tip.jar/?for=you' }],
  [undefined, undefined, { name: 'Unknown dApp', url: '' }],
])('the dApp %s at %s is shown in its own words, also after a restart', (name, url, shown) => {
  const metadata = sanitizeMetadata({ name, url });
  expect(metadata).toMatchObject(shown);
  expect(sanitizeMetadata(metadata)).toEqual(metadata);
});

test("control characters that reverse the text are removed from a dApp's URL", () => {
  const url = 'https://\u202Eknab.elpmaxe//:sptth';
  expect(sanitizeMetadata({ url, description: 'Safe\n\n\nand sound' })).toMatchObject({
    url: 'https://knab.elpmaxe//:sptth',
    description: 'Safe and sound',
  });
});
