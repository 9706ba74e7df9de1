import { CommonActions } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useTheme } from '@/theme/useTheme';
import { endpoints } from '@/platform/environment';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { navigationRef } from '@/app/navigationRef';

const DEVELOPER_PIN = '123456';

/** Adds the first account of the devnet's simulated Ledger, unless that is switched off. */
async function addLedgerAccount(): Promise<void> {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { ledgerTransportService: transport } =
    await import('@/services/ledger/transport/transportService');
  const discovery = new Promise<{ id: string }>((resolve) =>
    transport.on('deviceDiscovered', resolve),
  );
  await transport.startDiscovery({ ble: false });
  const device = await withTimeLimit(discovery, 1_000);
  if (!device) return;
  await transport.connect(device.id);
  await MultiAccountWalletService.importLedgerAccount({ deviceId: device.id, derivationIndex: 0 });
}

/**
 * For development: ?open=Home/Send in the app's URL unlocks the wallet and opens that screen. If there is no wallet, it
 * is created first, with the accounts of the devnet's first person and Ledger.
 */
export function OpenScreenFromUrl() {
  const { unlock, setupPin, recheckAuthState } = useAuth();
  const { colors, typography } = useTheme().theme;
  const [isCreatingWallet, setIsCreatingWallet] = useState(false);

  useEffect(() => {
    const route = new URLSearchParams(globalThis.location?.search).get('open');
    if (!route) return;

    const open = async () => {
      const { MultiAccountWalletService } =
        await import('@/services/accounts/MultiAccountWalletService');
      const wallet = await MultiAccountWalletService.getCurrentWallet();
      if (!wallet?.accounts.length) {
        setIsCreatingWallet(true);
        const devnet = new URL(endpoints.zunAlgod).origin;
        const { people } = await (await fetch(devnet)).json();
        await setupPin(DEVELOPER_PIN);
        const { name, mnemonic } = people[0];
        await MultiAccountWalletService.importStandardAccount({ mnemonic, label: name });
        await addLedgerAccount();
        globalThis.location.reload();
        return;
      }
      await recheckAuthState();
      await unlock(DEVELOPER_PIN);
      // Otherwise the home screen loads it, which may be left before it has finished
      const { useWalletStore } = await import('@/stores/walletStore');
      await useWalletStore.getState().initialize();
      while (!navigationRef.isReady()) await new Promise((resolve) => setTimeout(resolve, 50));
      const [tab = 'Home', screen] = route.split('/');
      if (['Home', 'Friends', 'Discover', 'NFTs', 'Settings'].includes(tab)) {
        const params = screen && { screen, initial: false };
        navigationRef.dispatch(CommonActions.navigate('Main', { screen: tab, params }));
      } else navigationRef.dispatch(CommonActions.navigate(tab));
    };
    open().catch((error) => {
      setIsCreatingWallet(false);
      console.error('The screen could not be opened:', error);
    });
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, when the app opens
  }, []);

  if (!isCreatingWallet) return null;
  return (
    <View style={[styles.cover, { backgroundColor: colors.background }]}>
      <Text style={[typography.body, { color: colors.textSecondary }]}>
        {`Making a wallet for this browser, PIN ${DEVELOPER_PIN}…`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, zIndex: 1, alignItems: 'center', justifyContent: 'center' },
});
