import type { ExpoConfig } from 'expo/config';
import { withAndroid } from './config/android';
import { APP_ID } from './config/releaseSettings';
import { version } from './package.json';

// The site must name the app in its .well-known files. A build for the devnet has no site
const site = process.env.EXPO_PUBLIC_UNIVERSAL_LINK_SITE;
const linkHosts = site ? [new URL(site).host] : [];

// Set by the release command
const buildNumber = process.env.BUILD_NUMBER;

// With an address alone, unsigned code would be taken. And only the app may ask: it knows the allow-list
const url = process.env.UPDATES_URL;
const codeSigningCertificate = process.env.UPDATES_CERTIFICATE;
const updates: ExpoConfig['updates'] = {
  enabled: false,
  checkAutomatically: 'NEVER',
  ...(url &&
    codeSigningCertificate && {
      enabled: true,
      url,
      codeSigningCertificate,
      codeSigningMetadata: { keyid: 'main', alg: 'rsa-v1_5-sha256' },
    }),
};

const config: ExpoConfig = {
  name: 'Zun Wallet',
  slug: 'zun-wallet',
  version,
  scheme: ['zun', 'algorand', 'doveroredu', 'wc'],
  platforms: ['ios', 'android', 'web'],
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  runtimeVersion: { policy: 'fingerprint' },
  updates,
  icon: './assets/icon.png',
  web: { bundler: 'metro', output: 'single', favicon: './assets/favicon.png' },
  // Without this, code that two lazily loaded screens share would load before the first one
  experiments: { chunking: { mode: 'granular' } },
  // Not used here. Without it Expo announces at every start that it has found a router's folder
  extra: { router: { root: 'src/app' } },
  ios: {
    bundleIdentifier: APP_ID,
    buildNumber,
    appleTeamId: process.env.APPLE_TEAM_ID,
    associatedDomains: site ? linkHosts.map((host) => `applinks:${host}`) : undefined,
  },
  android: {
    package: APP_ID,
    versionCode: buildNumber ? Number(buildNumber) : undefined,
    googleServicesFile: process.env.GOOGLE_SERVICES || undefined,
    intentFilters: linkHosts.map((host) => ({
      action: 'VIEW',
      autoVerify: true,
      category: ['BROWSABLE', 'DEFAULT'],
      data: [{ scheme: 'https', host, pathPrefix: '/wc' }],
    })),
    adaptiveIcon: { foregroundImage: './assets/adaptive-icon.png', backgroundColor: '#6D3FDB' },
    // A restored backup would bring the wallet record without the keystore that opens its keys. A move to
    // another phone doesn't ask for this: the rules that expo-secure-store adds keep the record out of it
    allowBackup: false,
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.ACCESS_FINE_LOCATION',
      'android.permission.ACCESS_COARSE_LOCATION',
      'android.permission.RECORD_AUDIO',
    ],
  },
  plugins: [
    [
      'expo-camera',
      {
        cameraPermission: 'Zun Wallet scans QR codes with the camera.',
        recordAudioAndroid: false,
        microphonePermission: false,
      },
    ],
    ['expo-secure-store', { faceIDPermission: 'Unlock your wallet with Face ID.' }],
    ['expo-local-authentication', { faceIDPermission: 'Unlock your wallet with Face ID.' }],
    [
      'expo-splash-screen',
      {
        image: './assets/splash.png',
        imageWidth: 120,
        backgroundColor: '#F5F5F7',
        dark: { backgroundColor: '#0A0A0F' },
      },
    ],
    'expo-localization',
    ['expo-notifications', { color: '#6D3FDB', defaultChannel: 'default' }],
    'expo-sqlite',
    'expo-font',
    'react-native-quick-crypto',
    [
      'react-native-ble-plx',
      {
        isBackgroundEnabled: false,
        neverForLocation: true,
        bluetoothAlwaysPermission: 'Zun Wallet talks to your Ledger over Bluetooth.',
      },
    ],
    [
      'expo-build-properties',
      {
        android: {
          minSdkVersion: 26,
          // WalletConnect's package brings JNA, which names desktop classes that the minifier can't find
          extraProguardRules: '-dontwarn java.awt.**',
        },
      },
    ],
  ],
};

export default withAndroid(config);
