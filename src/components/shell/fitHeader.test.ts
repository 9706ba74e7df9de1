import { fitHeader } from './fitHeader';

const small = { width: 320, fontScale: 1.3 };
const common = { width: 390, fontScale: 1 };

test.each([
  ['Send', common, true, 24],
  ['Notifications', common, true, 17],
  // The account's name is hidden before the title needs a second line
  ['Experimental Features', common, false, 17],
  ['Notifications', small, false, 15],
])('"%s" and the account share the line of %o', (title, window, showsName, fontSize) => {
  const parts = { title, hasBackButton: true, hasAccount: true, actionWidth: 0 };
  expect(fitHeader(parts, window)).toEqual({ showsName, fontSize });
});
