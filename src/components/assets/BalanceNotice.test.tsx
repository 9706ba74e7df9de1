import { render, screen } from '@testing-library/react-native';

import type { MultiNetworkBalance } from '@/services/network/types';
import { newAccountState } from '@/stores/wallet/accountState';
import type { LoadState } from '@/stores/wallet/types';
import { useWalletStore } from '@/stores/walletStore';
import { BalanceNotice } from './BalanceNotice';

const accountId = 'alice';
const whole: MultiNetworkBalance = {
  address: 'ADDRESS',
  assets: [],
  sourceNetworks: ['zun-mainnet', 'algorand-mainnet'],
  perNetworkAmounts: { 'zun-mainnet': 2_000_000n, 'algorand-mainnet': 0n },
  perNetworkPrices: { 'zun-mainnet': 3, 'algorand-mainnet': 1 },
  timestamp: 1,
};
const onlyZun = { ...whole, sourceNetworks: ['zun-mainnet'] } satisfies MultiNetworkBalance;
const cut = { ...whole, lacksTokens: true, hasMoreTokens: true } as const;

beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue(); // there is no theme provider
});

test.each<[string, LoadState, MultiNetworkBalance, RegExp, string[]]>([
  [
    'nothing answers',
    'failed',
    whole,
    /^No connection. These values are from [^,]+.$/,
    ['Try Again'],
  ],
  [
    'nothing answers, and one network did not the last time either',
    'failed',
    onlyZun,
    /^No connection. These values are from .+, those of Algorand are older.$/,
    ['Try Again'],
  ],
  [
    'there are more tokens than the wallet reads, which a retry does not change',
    'done',
    { ...cut, incompleteNetworks: ['zun-mainnet'] },
    /more tokens than the wallet can list. The value is incomplete.$/,
    [],
  ],
])('the notice when %s', async (_, loadState, balance, text, buttons) => {
  const state = { ...newAccountState, multiNetworkBalance: balance };
  const updated = { ...state, multiNetworkBalanceLastUpdated: Date.now() };
  useWalletStore.setState({ accountStates: { [accountId]: updated } });
  await render(<BalanceNotice accountId={accountId} loadState={loadState} onRetry={() => {}} />);
  expect(screen.getByText(text)).toBeOnTheScreen();
  const shown = screen.queryAllByRole('button').map((button) => button.props.accessibilityLabel);
  expect(shown).toEqual(buttons);
});
