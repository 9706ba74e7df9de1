import { ACCOUNT_WIDTH, fitHeader } from './fitHeader';

const parts = { hasBackButton: true, accountWidth: 0, actionWidth: 0 };

test.each([
  ['a common phone', { width: 390, fontScale: 1 }, 24],
  ['a small phone', { width: 320, fontScale: 1 }, 20],
  ['a small phone with large text', { width: 320, fontScale: 1.3 }, 17],
])('on %s, titles have the same size', (_, window, fontSize) => {
  const titles = ['Send', 'Claimable Tokens', 'Transaction History', 'Create New Account'];
  for (const title of titles)
    expect(fitHeader({ ...parts, title }, window)).toMatchObject({ fontSize });
});

test.each([
  ['Send ZUN', true, 24],
  // The account's name is hidden before the title gets smaller
  ['Claimable Tokens', false, 24],
  ['Experimental Features', false, 20],
])('"%s" and the account share a line', (title, showsName, fontSize) => {
  const withAccount = { ...parts, title, accountWidth: ACCOUNT_WIDTH.withArrow };
  expect(fitHeader(withAccount, { width: 390, fontScale: 1 })).toMatchObject({
    showsName,
    fontSize,
  });
});

test.each([
  ['All Networks', false],
  ['Review transaction details before sending', true],
])('"%s" is beside the account only if it fits on one line', (subtitle, isSubtitleBelow) => {
  const header = { ...parts, title: 'Zun', subtitle, accountWidth: ACCOUNT_WIDTH.picture };
  expect(fitHeader(header, { width: 320, fontScale: 1 })).toMatchObject({ isSubtitleBelow });
});
