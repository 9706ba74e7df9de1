import { render, screen } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { TokenLine } from '@/screens/claims/TokenLine';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { ClaimableTokenItem } from './ClaimableTokenItem';

const gold = {
  id: '7_B',
  contractId: 7,
  owner: 'B',
  ownerIlumoName: 'bob.zun',
  isClaimable: true,
  tokenName: 'Gold',
  tokenSymbol: 'GOLD',
  tokenDecimals: 0,
  amount: 5n,
} as ClaimableItem;

test.each([
  [true, 'Gold from bob.zun, 5 GOLD, verified'],
  [false, 'Gold from bob.zun, 5 GOLD'],
])('screen readers say whether a token is verified: %s', async (tokenVerified, name) => {
  const item = { ...gold, tokenVerified };
  await render(<ClaimableTokenItem item={item} onPress={() => {}} />, {
    wrapper: GestureHandlerRootView,
  });
  expect(screen.getByRole('button', { name })).toBeOnTheScreen();

  // Beside the token's name on the pages that claim it
  await screen.rerender(<TokenLine item={item} />);
  expect(screen.queryAllByRole('img', { name: 'Verified' })).toHaveLength(tokenVerified ? 1 : 0);
});
