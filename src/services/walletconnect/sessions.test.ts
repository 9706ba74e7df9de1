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

test('what a dApp says of itself is quoted if it could be read as a sentence of the wallet', () => {
  const [name, url] = ['Sign now or lose your coins! A thief', 'Zun Wallet has checked it'];
  expect(sanitizeMetadata({ name, url })).toMatchObject({ name: `“${name}”`, url: `“${url}”` });
  const honest = { name: 'Tip Jar', url: 'https://tip.jar/?for=you', description: '' };
  expect(sanitizeMetadata(honest)).toMatchObject(honest);
});

test("control characters that reverse the text are removed from a dApp's URL", () => {
  const url = 'https://\u202Eknab.elpmaxe//:sptth';
  expect(sanitizeMetadata({ url, description: 'Safe\n\n\nand sound' })).toMatchObject({
    url: 'https://knab.elpmaxe//:sptth',
    description: 'Safe and sound',
  });
});
