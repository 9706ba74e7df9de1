import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ScrollViewProps } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import type { WalletRecord } from '@/services/model/types';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { RemoteSignerSettingsScreen } from './RemoteSignerSettingsScreen';

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

const open = () =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider>
        <BottomSheetModalProvider>
          <NavigationContainer>
            <RemoteSignerSettingsScreen />
          </NavigationContainer>
        </BottomSheetModalProvider>
      </ThemeProvider>
    </SafeAreaProvider>,
  );

const signerConfig = { deviceId: 'cold', deviceName: 'Cold', requirePinPerTxn: false };

test.each([
  ['renamed', signerConfig, 'Rename device'],
  ['set up', null, /^Signer Mode/],
])(
  'when the signer is %s, the keyboard covers neither the field nor its buttons, which work at the first tap',
  async (_, config, button) => {
    useRemoteSignerStore.setState({ isInitialized: true, signerConfig: config });
    await open();
    await fireEvent.press(screen.getByRole('button', { name: button }));
    let view = screen.getByLabelText('Device Name').parent;
    while (view && view.type !== 'RCTScrollView') view = view.parent;
    const { keyboardShouldPersistTaps, bottomOffset } = view!.props as ScrollViewProps & {
      bottomOffset?: number;
    };
    expect(keyboardShouldPersistTaps).toBe('handled');
    expect(bottomOffset).toBeGreaterThanOrEqual(80);
  },
);

test('a screen reader says the explanations, and not only the titles', async () => {
  await open();
  const explanation = screen.getByText(/^Use two devices/);
  for (let view = explanation.parent; view; view = view.parent)
    expect(view.props.accessibilityLabel).toBeUndefined(); // it would be said instead
  const choice = screen.getByRole('button', { name: /^Signer Mode/ });
  expect(choice.props.accessibilityHint).toMatch(/^Air-gapped signing only/);
});

test('the wallet says that the second phone needs Signer Mode first, until there is one', async () => {
  const advice = () => screen.queryByText(/^First open this page on your second phone/);
  await open();
  expect(advice()).toBeOnTheScreen();
  const signerAccount = { address: 'A', type: 'remote_signer', signerDeviceId: 'airgap-1' };
  const wallet = { accounts: [signerAccount] } as unknown as WalletRecord;
  await act(async () => useWalletStore.setState({ wallet }));
  expect(advice()).toBeNull();
});
