import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NFTService } from '@/services/nft/NFTService';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import type { RouteParamList } from '@/navigation/routes';
import { CollectionDetailScreen } from './CollectionDetailScreen';
import { NFTDetailScreen } from './detail/NFTDetailScreen';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/stores/auth/AuthProvider', () => ({ useAuth: () => ({ updateActivity() {} }) }));

const Stack = createNativeStackNavigator<RouteParamList>();
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const BIRDS = 7;
const collection = { contractId: BIRDS, name: 'Birds', totalSupply: 1200, uniqueOwners: 2 };

const nft = (contractId: number, tokenId: string, metadata: object) =>
  NFTService.transformARC72Token({
    contractId,
    tokenId,
    owner: 'A',
    metadata: JSON.stringify(metadata),
    'mint-round': 1_234_567,
  });

const showCollection = () =>
  render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <NavigationContainer>
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            <Stack.Screen
              name="CollectionDetail"
              component={CollectionDetailScreen}
              initialParams={{ collection }}
            />
            <Stack.Screen name="NFTDetail" component={NFTDetailScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );

test('a collection distinguishes own NFTs from others, and opens them', async () => {
  await createWatchWallet(1);
  const owl = nft(BIRDS, '2', { name: 'Owl', image: 'ipfs://owl', properties: { wings: 2 } });
  jest
    .spyOn(NFTService, 'fetchUserNFTs')
    .mockResolvedValue({ tokens: [owl, nft(8, '1', { name: 'Boat' })] });
  jest
    .spyOn(NFTService, 'fetchTokensByCollection')
    .mockResolvedValue({ tokens: [nft(BIRDS, '1', { name: 'Crow' }), owl] });
  await showCollection();
  expect(await screen.findByText('My NFTs (1)')).toBeOnTheScreen();
  expect(screen.getByText('1,200 items • 2 owners')).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: /Boat|Crow/ })).toBeNull();

  await fireEvent.press(screen.getByRole('tab', { name: 'All NFTs (1,200)' }));
  expect(screen.getByRole('button', { name: 'Crow, #1' })).toBeOnTheScreen();
  const tile = screen.getByRole('button', { name: 'Owl, #2, yours' });

  await fireEvent(tile, 'longPress');
  expect(showDialog).toHaveBeenLastCalledWith(
    'Cannot Set Theme',
    'This NFT does not have a valid image.',
  );

  await fireEvent.press(tile);
  expect(screen.getByText('No Image Available')).toBeOnTheScreen();
  expect(screen.getByText('Round 1,234,567')).toBeOnTheScreen();
  expect(screen.getByText('“Wings”')).toBeOnTheScreen();
  expect(screen.queryByText('Metadata URI:')).toBeNull();
  expect(screen.queryByRole('button', { name: 'Use as theme' })).toBeNull();
  expect(screen.getByRole('button', { name: 'Send' })).toBeOnTheScreen();
});

test("NFTs that strangers send don't hide the account's own", async () => {
  await createWatchWallet(1);
  jest.spyOn(NFTService, 'fetchTokensByCollection').mockResolvedValue({ tokens: [] });
  const pages = [
    { tokens: [nft(8, '1', {})], nextToken: '1' },
    { tokens: [nft(BIRDS, '2', { name: 'Owl' })], nextToken: '2' },
  ];
  const request = jest.spyOn(NFTService, 'fetchUserNFTs');
  request.mockImplementation(async (_address, { nextToken = '0' } = {}) => {
    const page = pages[Number(nextToken)];
    if (!page) throw new Error('The index is busy');
    return page;
  });
  await showCollection();
  expect(await screen.findByText('My NFTs (1+)')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Owl, #2' })).toBeOnTheScreen();

  // What isn't known is not called empty
  await screen.unmount();
  pages.length = 1;
  await showCollection();
  expect(await screen.findByText('My NFTs (0+)')).toBeOnTheScreen();
  pages.push({ tokens: [nft(BIRDS, '3', { name: 'Jay' })], nextToken: '' });
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  expect(await screen.findByText('My NFTs (1)')).toBeOnTheScreen();
});

test('on a slow connection, the first NFTs show before the others have loaded', async () => {
  await createWatchWallet(1);
  let now = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  jest.spyOn(NFTService, 'fetchTokensByCollection').mockResolvedValue({ tokens: [] });
  jest.spyOn(NFTService, 'fetchUserNFTs').mockImplementation(async (_address, query) => {
    now += 9_000;
    const page = Number(query?.nextToken ?? 0);
    return { tokens: [nft(BIRDS, `${page}`, {})], nextToken: `${page + 1}` };
  });
  await showCollection();
  expect(await screen.findByText('My NFTs (1+)')).toBeOnTheScreen();
});
