import { render, screen } from '@testing-library/react-native';
import { Dimensions } from 'react-native';

import { InScreen } from '~/tests/support/InScreen';
import { createWatchWallet } from '~/tests/support/walletFixture';
import { UniversalHeader } from './UniversalHeader';

test.each([
  ['beside a short title', 'Send', 2, 1],
  ['below a title that leaves no room for it', 'Swap Tokens', 2, 1],
  ['only if there are several', 'Swap Tokens', 1, 0],
  ['only where it can be changed', 'Experimental Features', 2, 0, true],
])('the account is named %s', async (_, title, accountCount, count, isFixed = false) => {
  const window = { width: 360, height: 640, scale: 1, fontScale: 1 };
  Dimensions.set({ window, screen: window });
  await createWatchWallet(accountCount);
  const change = isFixed ? undefined : () => {};
  await render(<UniversalHeader showBackButton title={title} onAccountSelectorPress={change} />, {
    wrapper: InScreen,
  });
  expect(screen.queryAllByText('Account 1')).toHaveLength(count);
});
