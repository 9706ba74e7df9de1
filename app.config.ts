import type { ExpoConfig } from 'expo/config';
import { withAndroid } from './config/android';
import { APP_ID } from './config/releaseSettings';
import { version } from './package.json';

// The site must list the app in its .well-known files. Builds for the devnet have no site
const site = process.env.EXPO_PUBLIC_UNIVERSAL_LINK_SITE;
const linkHosts = site ? [new URL(site).host] : [];

// Set by scripts/release.mjs
const buildNumber = process.env.BUILD_NUMBER;

// Without a certificate unsigned code would be accepted. Only the app itself checks for updates, as it knows the
// allow-list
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
  // Otherwise code that two lazily loaded screens share would be loaded at startup
  experiments: { chunking: { mode: 'granular' } },
  // Expo Router is not used. This only prevents a message about src/app at every start
  extra: { router: { root: 'src/app' } },
  ios: {
    bundleIdentifier: APP_ID,
    buildNumber,
    appleTeamId: process.env.APPLE_TEAM_ID,
    associatedDomains: site ? linkHosts.map((host) => `applinks:${host}`) : undefined,
    infoPlist: {
      // The App Store requires it, as expo-image and expo-file-system also contain code for the photo library
      NSPhotoLibraryUsageDescription:
        'A web page in Zun Wallet may ask for photos. It only gets those that you choose.',
      // Without it, iOS ends the app when somebody saves a picture of a web page
      NSPhotoLibraryAddUsageDescription:
        'Zun Wallet adds the pictures that you save from web pages to your photos.',
    },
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
    // A system backup would restore the wallet's records without the keystore that decrypts its keys. This setting
    // doesn't apply to a transfer to another phone, from which the rules of expo-secure-store exclude the records
    allowBackup: false,
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.ACCESS_FINE_LOCATION',
      'android.permission.ACCESS_COARSE_LOCATION',
      'android.permission.RECORD_AUDIO',
      // Google Play only accepts it from apps that are about pictures
      'android.permission.READ_MEDIA_IMAGES',
    ],
  },
  plugins: [
    [
      'expo-camera',
      {
        cameraPermission:
          'Zun Wallet scans QR codes. A web page in it may also ask for the camera.',
        recordAudioAndroid: false,
        // The App Store requires it, as the package also contains code for videos
        microphonePermission: 'Zun Wallet itself never records sound. A web page in it may ask to.',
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
    // The app is in English: in Arabic or Hebrew, only its layout would be mirrored
    ['expo-localization', { supportsRTL: false }],
    [
      'expo-notifications',
      { icon: './assets/notification-icon.png', color: '#6D3FDB', defaultChannel: 'default' },
    ],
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
          // WalletConnect depends on JNA, which refers to desktop classes that don't exist on Android
          extraProguardRules: '-dontwarn java.awt.**',
        },
      },
    ],
  ],
};

export default withAndroid(config);
