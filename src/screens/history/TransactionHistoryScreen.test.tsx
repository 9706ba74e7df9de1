import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { createWatchWallet } from '~/tests/support/walletFixture';
import * as descriptions from '@/components/history/describeTransaction';
import { LodanApiService } from '@/services/network/api/lodan';
import { NetworkService } from '@/services/network/NetworkService';
import type { TransactionRecord } from '@/services/network/types';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import type { RouteParamList } from '@/navigation/routes';
import { TransactionDetailScreen } from './TransactionDetailScreen';
import { TransactionHistoryScreen } from './TransactionHistoryScreen';

jest.mock('@/stores/auth/AuthProvider', () => {
  const auth = { updateActivity: jest.fn() };
  return { useAuth: () => auth };
});

const Stack = createNativeStackNavigator<RouteParamList>();
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};

const formerAsset = 7;
const unknownAsset = 8;
const transfer = (from: string, assetId: number): TransactionRecord => ({
  id: `${from} ${assetId}`,
  from,
  to: 'B',
  amount: 125n,
  fee: 1000n,
  timestamp: 1,
  type: 'asset-transfer',
  assetId,
  confirmedRound: 1,
});

const renderHistory = () =>
  render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <NavigationContainer>
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            <Stack.Screen name="TransactionHistory" component={TransactionHistoryScreen} />
            <Stack.Screen name="TransactionDetail" component={TransactionDetailScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );

const network = NetworkService.prototype;

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
});
afterEach(() => void jest.useRealTimers());

test('amounts of tokens that the account no longer holds are correct, and each network has its own history', async () => {
  const { accounts } = await createWatchWallet(2);
  const { address } = accounts[0]!;
  jest
    .spyOn(network, 'getAssetParameters')
    .mockResolvedValue(new Map([[formerAsset, { decimals: 2, unitName: 'OLD' }]]));
  jest.spyOn(network, 'getAllTransactionHistory').mockImplementation(async function (
    this: NetworkService,
  ) {
    const assetId = this.getCurrentNetworkId() === 'zun-mainnet' ? formerAsset : unknownAsset;
    return { transactions: [transfer(address, assetId)], spans: [{ since: 0, until: 1 }] };
  });
  await renderHistory();
  expect(await screen.findByText('-1.25')).toBeOnTheScreen();
  expect(screen.getByText('Account 1 · Zun')).toBeOnTheScreen();
  expect(screen.getByText(/OLD/)).toBeOnTheScreen();
  expect(screen.getByText(`Asset ID: ${formerAsset}`)).toBeOnTheScreen();

  // The home screen loads the wallet again, which clears the loaded history
  await act(() => useWalletStore.getState().initialize());
  expect(await screen.findByText('-1.25')).toBeOnTheScreen();

  await fireEvent.press(screen.getByRole('button', { name: 'Switch to Algorand' }));
  expect(await screen.findByText('-125')).toBeOnTheScreen();
  expect(screen.queryByText(/OLD/)).toBeNull();
  // Payments and all other screens stay on their network
  expect(useNetworkStore.getState().currentNetwork).toBe('zun-mainnet');
});

test('neither a wrong answer of a service nor the name of a token can fake a loss', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  const [real, imitation] = [395614, 41000000];
  const token = { name: 'Aramid USDC', symbol: 'aUSDC', decimals: null as never };
  const tokens = [real, imitation].map((contractId) => ({ ...token, contractId }));
  jest
    .spyOn(LodanApiService.prototype, 'getArc200TokensMetadata')
    .mockResolvedValue({ tokens } as never);
  jest
    .spyOn(network, 'getAssetParameters')
    .mockResolvedValue(new Map([[imitation, { decimals: 6 }]]));
  const transactions = [real, imitation].map((contractId, i) => ({
    ...transfer(address, contractId),
    type: 'arc200-transfer' as const,
    isArc200: true,
    contractId,
    amount: [42_000_000n, 5_000_000_000n][i]!,
  }));
  const spans = [{ since: 0, until: 1 }];
  jest.spyOn(network, 'getAllTransactionHistory').mockResolvedValue({ transactions, spans });
  useNetworkStore.setState({ currentNetwork: 'zun-mainnet' });
  await renderHistory();

  expect(await screen.findByText('-42')).toBeOnTheScreen();
  expect(screen.getByText('aUSDC')).toBeOnTheScreen();
  expect(screen.getByText('-5,000')).toBeOnTheScreen();
  expect(screen.getByText(`aUSDC #${imitation}`)).toBeOnTheScreen();
});

test('only the details of what another account has “sent” in the name of this one warn of its address', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  const transactions = [1, 2].map((assetId) => transfer(address, assetId));
  const spans = [{ since: 0, until: 1 }];
  jest.spyOn(network, 'getAllTransactionHistory').mockResolvedValue({ transactions, spans });
  const search = jest.fn(async (id: string) => ({
    transactions: [{ sender: id === transactions[0]!.id ? address : 'A thief' }],
  }));
  const lookup = {
    searchForTransactions: () => ({ txid: (id: string) => ({ do: () => search(id) }) }),
  };
  jest.spyOn(network, 'getIndexerClient').mockReturnValue(lookup as never);
  await renderHistory();

  const warning = /^Another account made this transfer/;
  await fireEvent.press(await screen.findByText('Asset ID: 1'));
  await screen.findByText('Transaction Details');
  await act(async () => search.mock.results[0]!.value);
  expect(screen.queryByText(warning)).toBeNull();
  await fireEvent.press(screen.getByRole('button', { name: 'Go back' }));
  await fireEvent.press(screen.getByText('Asset ID: 2'));
  expect(await screen.findByText(warning)).toBeOnTheScreen();
});

test('equal amounts that a contract sends at once are all listed', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address: to } = accounts[0]!;
  const sent = { ...transfer('A contract', formerAsset), to, isPart: true } as const;
  const rows = [sent, { ...sent, assetId: unknownAsset }, { ...sent, from: 'Another contract' }];
  const known = new Map([formerAsset, unknownAsset].map((id) => [id, { decimals: 2 }]));
  jest.spyOn(network, 'getAssetParameters').mockResolvedValue(known);
  jest
    .spyOn(network, 'getAllTransactionHistory')
    .mockResolvedValue({ transactions: rows, spans: [{ since: 0, until: 1 }] });
  await renderHistory();
  expect(await screen.findAllByText('+1.25')).toHaveLength(3);
  const reports = jest.mocked(console.error).mock.calls.map(String);
  expect(reports.filter((text) => text.includes('same key'))).toEqual([]);
});

test('the names of all payers are asked for at once', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address: to } = accounts[0]!;
  const payers = Array.from({ length: 9 }, (_, i) => person(`payer ${i}`).address);
  const transactions = payers.map((from) => ({ ...transfer(from, 0), to }));
  const spans = [{ since: 0, until: 1 }];
  jest.spyOn(network, 'getAllTransactionHistory').mockResolvedValue({ transactions, spans });
  const results = payers.map((address, i) => ({ address, name: `payer${i}.zun` }));
  const fetch = jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => new Response(JSON.stringify({ results })));
  await renderHistory();
  expect(await screen.findAllByText(/^payer\d\.zun$/)).toHaveLength(payers.length);
  const asked = fetch.mock.calls.map(([url]) => String(url));
  expect(asked.filter((url) => payers.some((payer) => url.includes(payer)))).toHaveLength(1);
});

test('pages of nothing but unlisted transfers do not hide what is older', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  const pages = [9, 8, 7, 0].map((since, index) => ({
    transactions: index === 0 ? [transfer(address, 0)] : [],
    spans: [{ since, until: 9 }],
    nextToken: since ? String(index + 1) : undefined,
  }));
  jest
    .spyOn(network, 'getAllTransactionHistory')
    .mockImplementation(async (_address, _limit, next = '0') => pages[Number(next)]!);
  await renderHistory();
  expect(await screen.findByText('-0.000125')).toBeOnTheScreen();
});

test('what has gone through after all is listed as soon as the user is told so', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  const load = jest.spyOn(network, 'getAllTransactionHistory');
  const spans = [{ since: 0, until: 1 }];
  load.mockResolvedValue({ transactions: [], spans });
  await renderHistory();
  expect(await screen.findByText('No Transactions')).toBeOnTheScreen();
  load.mockResolvedValue({ transactions: [transfer(address, 0)], spans });
  const late = { transactionId: 'ID', address, status: 'confirmed' } as const;
  await act(async () => lateOutcomes.emit('corrected', late));
  expect(await screen.findByText('-0.000125')).toBeOnTheScreen();
});

test('times and headings stay true while the history is open, and no other row renders again', async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  jest.useFakeTimers({
    doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'],
    now: new Date(2026, 6, 15, 23, 59, 50),
  });
  const transactions = [new Date(2026, 6, 15, 7, 44), new Date(2026, 0, 1)].map(
    (date, assetId) => ({
      ...transfer(address, assetId),
      timestamp: date.getTime(),
    }),
  );
  const load = jest.spyOn(network, 'getAllTransactionHistory');
  load.mockResolvedValueOnce({ transactions, spans: [{ since: 0, until: 1 }] });
  load.mockRejectedValue(new Error('offline'));
  await renderHistory();
  expect(await screen.findByText('07:44 AM')).toBeOnTheScreen();
  expect(screen.getByText('Today')).toBeOnTheScreen();

  await act(() => jest.advanceTimersByTime(20_000));
  expect(screen.getByText('Yesterday')).toBeOnTheScreen();

  const rendered = jest.spyOn(descriptions, 'describeTransaction');
  jest.setSystemTime(new Date(2026, 6, 16, 8));
  await act(() => jest.advanceTimersByTime(20_000));
  expect(screen.getByText('Wed 07:44 AM')).toBeOnTheScreen();
  expect(rendered.mock.calls.map(([row]) => row)).toEqual([transactions[0]]);
});
