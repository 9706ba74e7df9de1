import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { NavigationContainer } from '@react-navigation/native';
import { fireEvent, render, screen } from '@testing-library/react-native';

import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { HomeScreen } from './HomeScreen';

test('a wallet that could not be read is not shown as a new one, and can be read again', async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  const read = jest
    .spyOn(MultiAccountWalletService, 'getCurrentWallet')
    .mockRejectedValue(new Error('disk I/O error'));
  await render(
    <AuthProvider>
      <NavigationContainer>
        <BottomSheetModalProvider>
          <HomeScreen />
        </BottomSheetModalProvider>
      </NavigationContainer>
    </AuthProvider>,
  );
  await screen.findByText('Your wallet could not be read');
  expect(screen.queryByText('Get Started')).toBeNull();

  read.mockResolvedValue(null);
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  await screen.findByText('Get Started');
});
