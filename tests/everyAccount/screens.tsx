import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { render } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { navigationRef } from '../../src/app/navigationRef';
import { connectWalletStore } from '../../src/app/start/connectWalletStore';
import { openRequests, startWalletConnect } from '../../src/app/dApps/startWalletConnect';
import { rootScreens } from '../../src/app/rootScreens';
import { tabScreens } from '../../src/app/tabs/tabScreens';
import type { ScreenParamList } from '../../src/navigation/routes';
import { AssetOptInModal } from '../../src/screens/home/optIn/AssetOptInModal';
import { ledgerTransportService } from '../../src/services/ledger/transport/transportService';
import { authStore } from '../../src/stores/auth/lockState';
import { useExperimentalStore } from '../../src/stores/experimentalStore';
import { defaultThemeContext, ThemeContext } from '../../src/theme/ThemeContext';

const Stack = createNativeStackNavigator();
const nothing = () => null;

/** The app's screens in one stack. Screens that the tests only return to are empty, which saves most of the time. */
const screens = {
  ...Object.fromEntries(
    Object.entries({ ...rootScreens, ...tabScreens }).map(([name, [, screen]]) => [name, screen]),
  ),
  Main: nothing,
  HomeMain: nothing,
  AssetDetail: nothing,
  AddAsset: () => <AssetOptInModal visible onClose={nothing} onSuccess={nothing} />,
};

type Routes = ScreenParamList & { AddAsset: undefined };

export async function open<Name extends keyof Routes>(name: Name, params?: Routes[Name]) {
  await render(
    <ThemeContext value={defaultThemeContext}>
      <GestureHandlerRootView>
        <NavigationContainer
          ref={navigationRef}
          initialState={{ routes: [{ name: 'Main' }, { name, params }] }}
        >
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            {Object.entries(screens).map(([route, screen]) => (
              <Stack.Screen key={route} name={route} component={screen} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
      </GestureHandlerRootView>
    </ThemeContext>,
  );
}

/** Starts the app's background services. Returns a function that stops them. */
export async function startServices(): Promise<() => Promise<void>> {
  connectWalletStore();
  authStore.setState({ isLocked: false });
  useExperimentalStore.setState({ swapEnabled: true, messagingEnabled: true });
  startWalletConnect();
  await openRequests();
  return () => ledgerTransportService.dispose();
}
