import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useCallback, useEffect, useState } from 'react';
import type { RootStackParamList } from '../screens/routes';
import { WalletUnreadable } from './WalletUnreadable';
import { lazyScreen } from './lazyScreen';
import { signerScreen } from './signerScreens';
import { type StartRoute, readStartRoute } from './startRoute';

const Stack = createNativeStackNavigator<RootStackParamList>();

const OnboardingScreen = lazyScreen(
  'OnboardingScreen',
  () => import('../screens/onboarding/OnboardingScreen'),
);
const CreateWalletScreen = lazyScreen(
  'CreateWalletScreen',
  () => import('../screens/onboarding/CreateWalletScreen'),
);
const MnemonicImportScreen = lazyScreen(
  'MnemonicImportScreen',
  () => import('../screens/onboarding/MnemonicImportScreen'),
);
const AddWatchAccountScreen = lazyScreen(
  'AddWatchAccountScreen',
  () => import('../screens/onboarding/AddWatchAccountScreen'),
);
const LedgerAccountImportScreen = lazyScreen(
  'LedgerAccountImportScreen',
  () => import('../screens/onboarding/LedgerAccountImportScreen'),
);
const SecuritySetupScreen = lazyScreen(
  'SecuritySetupScreen',
  () => import('../screens/security/SecuritySetupScreen'),
);
const UniversalTransactionSigningScreen = lazyScreen(
  'UniversalTransactionSigningScreen',
  () => import('../screens/signing/UniversalTransactionSigningScreen'),
);

const MainTabNavigator = lazyScreen('MainTabNavigator', () => import('./tabs/MainTabNavigator'));

type Start = StartRoute | 'checking' | 'unreadable';

/** The root of all screens. Where it opens is decided once, from the stored wallet. */
export function AppStack() {
  const [start, setStart] = useState<Start>('checking');

  const check = useCallback(async () => {
    setStart('checking');
    try {
      setStart(await readStartRoute());
    } catch (error) {
      // A wallet that can't be read is still there: a first-run screen would write over it
      console.error('Failed to check initial route:', error);
      setStart('unreadable');
    }
  }, []);

  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the first check starts here
    void check();
  }, [check]);

  if (start === 'checking') return null;
  if (start === 'unreadable') return <WalletUnreadable onRetry={check} />;
  return (
    <Stack.Navigator
      initialRouteName={start}
      screenOptions={{ headerShown: false, animation: 'slide_from_right' }}
    >
      <Stack.Screen name="Onboarding" component={OnboardingScreen} />
      <Stack.Screen name="CreateWallet" component={CreateWalletScreen} />
      <Stack.Screen name="SecuritySetup" component={SecuritySetupScreen} />
      <Stack.Screen name="MnemonicImport" component={MnemonicImportScreen} />
      <Stack.Screen name="AddWatchAccount" component={AddWatchAccountScreen} />
      <Stack.Screen
        name="LedgerAccountImport"
        component={LedgerAccountImportScreen}
        options={{ presentation: 'modal', animation: 'slide_from_bottom' }}
      />
      <Stack.Screen name="Main" component={MainTabNavigator} />
      <Stack.Screen
        name="UniversalTransactionSigning"
        component={UniversalTransactionSigningScreen}
      />
      <Stack.Screen
        name="SignRequestScanner"
        component={signerScreen.RequestScanner}
        options={{ presentation: 'modal', animation: 'slide_from_bottom' }}
      />
      <Stack.Screen name="RemoteSignerTransactionReview" component={signerScreen.Review} />
      <Stack.Screen name="SignatureDisplay" component={signerScreen.SignatureDisplay} />
    </Stack.Navigator>
  );
}
