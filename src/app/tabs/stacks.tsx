import { BottomTabBarHeightContext } from '@react-navigation/bottom-tabs';
import { ThemeProvider, useTheme } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ReactNode, use, useMemo } from 'react';
import { NFTBackground } from '../../components/NFTBackground';
import { TabBarHeight } from '../../components/TabBarHeight';
import type {
  AirgapStackParamList,
  HomeStackParamList,
  NFTStackParamList,
  SettingsStackParamList,
} from '../../screens/routes';
import { lazyScreen } from '../lazyScreen';
import { signerScreen } from '../signerScreens';

const options = {
  headerShown: false,
  animation: 'slide_from_right',
  contentStyle: { backgroundColor: 'transparent' },
} as const;

function Tab({ children }: { children: ReactNode }) {
  const theme = useTheme();
  // A stack fills itself with this colour, and would hide what lies behind it
  const seeThrough = useMemo(
    () => ({ ...theme, colors: { ...theme.colors, background: 'transparent' } }),
    [theme],
  );
  return (
    <TabBarHeight value={use(BottomTabBarHeightContext)}>
      <NFTBackground>
        <ThemeProvider value={seeThrough}>{children}</ThemeProvider>
      </NFTBackground>
    </TabBarHeight>
  );
}

const screen = {
  Home: lazyScreen('HomeScreen', () => import('../../screens/home/HomeScreen')),
  MultiNetworkAsset: lazyScreen(
    'MultiNetworkAssetScreen',
    () => import('../../screens/assets/MultiNetworkAssetScreen'),
  ),
  AssetDetail: lazyScreen(
    'AssetDetailScreen',
    () => import('../../screens/assets/AssetDetailScreen'),
  ),
  History: lazyScreen(
    'TransactionHistoryScreen',
    () => import('../../screens/history/TransactionHistoryScreen'),
  ),
  TransactionDetail: lazyScreen(
    'TransactionDetailScreen',
    () => import('../../screens/history/TransactionDetailScreen'),
  ),
  Send: lazyScreen('SendScreen', () => import('../../screens/send/SendScreen')),
  Receive: lazyScreen('ReceiveScreen', () => import('../../screens/receive/ReceiveScreen')),
  WebView: lazyScreen('WebViewScreen', () => import('../../screens/web/WebViewScreen')),
  Confirmation: lazyScreen(
    'TransactionConfirmationScreen',
    () => import('../../screens/signing/TransactionConfirmationScreen'),
  ),
  Result: lazyScreen(
    'TransactionResultScreen',
    () => import('../../screens/signing/TransactionResultScreen'),
  ),
  Signing: lazyScreen(
    'UniversalTransactionSigningScreen',
    () => import('../../screens/signing/UniversalTransactionSigningScreen'),
  ),
  NFTs: lazyScreen('NFTScreen', () => import('../../screens/nft/NFTScreen')),
  NFTDetail: lazyScreen('NFTDetailScreen', () => import('../../screens/nft/NFTDetailScreen')),
  CollectionDetail: lazyScreen(
    'CollectionDetailScreen',
    () => import('../../screens/nft/CollectionDetailScreen'),
  ),
  Settings: lazyScreen('SettingsScreen', () => import('../../screens/settings/SettingsScreen')),
  SecuritySettings: lazyScreen(
    'SecuritySettingsScreen',
    () => import('../../screens/security/SecuritySettingsScreen'),
  ),
  ChangePin: lazyScreen('ChangePinScreen', () => import('../../screens/security/ChangePinScreen')),
  ShowRecoveryPhrase: lazyScreen(
    'ShowRecoveryPhraseScreen',
    () => import('../../screens/settings/ShowRecoveryPhraseScreen'),
  ),
  About: lazyScreen('AboutScreen', () => import('../../screens/settings/AboutScreen')),
  CreateAccount: lazyScreen(
    'CreateAccountScreen',
    () => import('../../screens/onboarding/CreateAccountScreen'),
  ),
  MnemonicImport: lazyScreen(
    'MnemonicImportScreen',
    () => import('../../screens/onboarding/MnemonicImportScreen'),
  ),
  LedgerAccountImport: lazyScreen(
    'LedgerAccountImportScreen',
    () => import('../../screens/onboarding/LedgerAccountImportScreen'),
  ),
  AddWatchAccount: lazyScreen(
    'AddWatchAccountScreen',
    () => import('../../screens/onboarding/AddWatchAccountScreen'),
  ),
};

const Home = createNativeStackNavigator<HomeStackParamList>();

export function WalletStackNavigator() {
  return (
    <Tab>
      <Home.Navigator screenOptions={options}>
        <Home.Screen name="HomeMain" component={screen.Home} />
        <Home.Screen name="MultiNetworkAsset" component={screen.MultiNetworkAsset} />
        <Home.Screen name="AssetDetail" component={screen.AssetDetail} />
        <Home.Screen name="TransactionHistory" component={screen.History} />
        <Home.Screen name="TransactionDetail" component={screen.TransactionDetail} />
        <Home.Screen name="WebView" component={screen.WebView} />
        <Home.Screen name="Send" component={screen.Send} />
        <Home.Screen name="TransactionConfirmation" component={screen.Confirmation} />
        <Home.Screen name="UniversalTransactionSigning" component={screen.Signing} />
        <Home.Screen name="TransactionResult" component={screen.Result} />
        <Home.Screen name="Receive" component={screen.Receive} />
      </Home.Navigator>
    </Tab>
  );
}

const NFTs = createNativeStackNavigator<NFTStackParamList>();

export function NFTStackNavigator() {
  return (
    <Tab>
      <NFTs.Navigator screenOptions={options}>
        <NFTs.Screen name="NFTMain" component={screen.NFTs} />
        <NFTs.Screen name="NFTDetail" component={screen.NFTDetail} />
        <NFTs.Screen name="CollectionDetail" component={screen.CollectionDetail} />
        <NFTs.Screen name="Send" component={screen.Send} />
        <NFTs.Screen name="TransactionConfirmation" component={screen.Confirmation} />
        <NFTs.Screen name="TransactionResult" component={screen.Result} />
      </NFTs.Navigator>
    </Tab>
  );
}

const Settings = createNativeStackNavigator<SettingsStackParamList>();

export function SettingsStackNavigator() {
  return (
    <Tab>
      <Settings.Navigator screenOptions={options}>
        <Settings.Screen name="SettingsMain" component={screen.Settings} />
        <Settings.Screen name="SecuritySettings" component={screen.SecuritySettings} />
        <Settings.Screen name="ChangePin" component={screen.ChangePin} />
        <Settings.Screen name="ShowRecoveryPhrase" component={screen.ShowRecoveryPhrase} />
        <Settings.Screen name="AboutScreen" component={screen.About} />
        <Settings.Screen name="CreateAccount" component={screen.CreateAccount} />
        <Settings.Screen name="MnemonicImport" component={screen.MnemonicImport} />
        <Settings.Screen name="AddWatchAccount" component={screen.AddWatchAccount} />
        <Settings.Screen name="WebView" component={screen.WebView} />
        <Settings.Screen name="RemoteSignerSettings" component={signerScreen.Settings} />
        <Settings.Screen name="ExportAccounts" component={signerScreen.ExportAccounts} />
        <Settings.Screen name="ImportRemoteSigner" component={signerScreen.ImportRemoteSigner} />
      </Settings.Navigator>
    </Tab>
  );
}

const Airgap = createNativeStackNavigator<AirgapStackParamList>();

/** The "Home" tab of a phone in signer mode. */
export function AirgapStackNavigator() {
  return (
    <Tab>
      <Airgap.Navigator screenOptions={options}>
        <Airgap.Screen name="AirgapHome" component={signerScreen.Home} />
        <Airgap.Screen name="ExportAccounts" component={signerScreen.ExportAccounts} />
        <Airgap.Screen name="SignRequestScanner" component={signerScreen.RequestScanner} />
        <Airgap.Screen name="RemoteSignerTransactionReview" component={signerScreen.Review} />
        <Airgap.Screen name="SignatureDisplay" component={signerScreen.SignatureDisplay} />
        <Airgap.Screen name="CreateAccount" component={screen.CreateAccount} />
        <Airgap.Screen name="MnemonicImport" component={screen.MnemonicImport} />
        <Airgap.Screen name="LedgerAccountImport" component={screen.LedgerAccountImport} />
      </Airgap.Navigator>
    </Tab>
  );
}
