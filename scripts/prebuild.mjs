// Generates both native projects in a scratch copy and checks what the configuration did to them.
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { USB_MODULE } from '../config/android.js';
import { SINKS, SINKS_MARK } from '../config/answers.js';
import { PROGRESS, PROGRESS_MARK } from '../config/pictures.js';
import { MARK, RECOVERY } from '../config/updates.js';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

await ensureInstalled();
const scratch = mkdtempSync(join(tmpdir(), 'zun-native-'));

/** Links to the installed packages, but for copies of those that are patched. */
function lendPackages(folder, patched) {
  mkdirSync(join(scratch, folder));
  for (const path of readdirSync(join(root, folder)).map((name) => `${folder}/${name}`)) {
    if (patched.includes(path)) cpSync(join(root, path), join(scratch, path), { recursive: true });
    else if (patched.some((one) => one.startsWith(`${path}/`))) lendPackages(path, patched);
    else symlinkSync(join(root, path), join(scratch, path));
  }
}

const LINK_HOST = 'www.links.example';
const SCHEMES = ['zun', 'algorand', 'doveroredu', 'wc'];

const generated = (path) => readFileSync(join(scratch, path), 'utf8');

const GOOGLE_SERVICES = 'push-services.json';
const UPDATES_URL = 'https://updates.example/manifest';
const CERTIFICATE = 'a certificate';

async function generate(settings) {
  const code = await run('expo', ['prebuild', '--no-install', '--clean'], {
    cwd: scratch,
    env: { CI: '1', EXPO_PUBLIC_UNIVERSAL_LINK_SITE: `https://${LINK_HOST}`, ...settings },
  });
  if (code !== 0) fail('The native projects could not be generated; the lines above say why.');
}

/** Where the update settings of the generated projects differ from those that are expected. */
function updateProblems(when, { enabled, url, certificate }) {
  const manifest = generated('android/app/src/main/AndroidManifest.xml');
  const plist = generated(`ios/ZunWallet/Supporting/Expo.plist`);
  return [
    ['ENABLED', 'Enabled', String(enabled)],
    ['EXPO_UPDATES_CHECK_ON_LAUNCH', 'CheckOnLaunch', 'NEVER'],
    ['EXPO_UPDATE_URL', 'URL', url],
    ['CODE_SIGNING_CERTIFICATE', 'CodeSigningCertificate', certificate],
  ].flatMap(([onAndroid, onIos, expected]) =>
    Object.entries({
      Android: manifest.match(`updates.${onAndroid}" android:value="([^"]*)"`),
      iOS: plist.match(`<key>EXUpdates${onIos}</key>\\s*<(?:string>)?([^<]*?)(?:/>|</)`),
    })
      .filter(([, found]) => found?.[1] !== expected)
      .map(([system, found]) => `${when}, ${system} has ${found?.[1]} for the updates' ${onIos}`),
  );
}

try {
  for (const name of [
    'package.json',
    'app.config.ts',
    'config',
    'assets',
    'index.ts',
    'tsconfig.json',
  ]) {
    cpSync(join(root, name), join(scratch, name), { recursive: true });
  }
  lendPackages('node_modules', [
    'node_modules/@ledgerhq/react-native-hid',
    'node_modules/expo',
    'node_modules/expo-image',
    'node_modules/expo-updates',
  ]);
  await generate({ UPDATES_URL, UPDATES_CERTIFICATE: '' });
  const unsigned = updateProblems('Without a certificate', { enabled: false });
  writeFileSync(join(scratch, 'updates.pem'), CERTIFICATE);
  writeFileSync(join(scratch, GOOGLE_SERVICES), '{}');
  await generate({ UPDATES_URL, UPDATES_CERTIFICATE: 'updates.pem', GOOGLE_SERVICES });

  const manifest = generated('android/app/src/main/AndroidManifest.xml');
  const usb = generated(USB_MODULE);
  const ios = readdirSync(join(scratch, 'ios')).find((name) => name.endsWith('.xcodeproj'));
  const permissions = manifest
    .match(/<uses-permission[^>]*>/g)
    .filter((line) => !line.includes('tools:node="remove"'));
  const asksFor = (name, except = 'nothing') =>
    permissions.some((line) => line.includes(name) && !line.includes(except));
  const ofIos = (name) => (ios ? generated(`ios/${ios.replace('.xcodeproj', '')}/${name}`) : '');
  const entitlements = ofIos(ios?.replace('.xcodeproj', '.entitlements'));
  const verifiedLinks =
    manifest.match(/<intent-filter[^>]*autoVerify="true".*?<\/intent-filter>/s)?.[0] ?? '';
  const gradle = generated('android/app/build.gradle');
  const released = gradle.match(/buildTypes \{.*?release \{.*?signingConfig (\S+)/s)?.[1];
  const problems = [
    ...unsigned,
    ...updateProblems('With a certificate', {
      enabled: true,
      url: UPDATES_URL,
      certificate: CERTIFICATE,
    }),
    !['scheme="https"', `host="${LINK_HOST}"`, 'pathPrefix="/wc"', 'BROWSABLE'].every((part) =>
      verifiedLinks.includes(part),
    ) && "Android would open the site's WalletConnect links in the browser",
    !entitlements.includes(`<string>applinks:${LINK_HOST}</string>`) &&
      "iOS would open the site's WalletConnect links in the browser",
    ...SCHEMES.map(
      (scheme) =>
        !(
          manifest.includes(`android:scheme="${scheme}"`) &&
          ofIos('Info.plist').includes(`<string>${scheme}</string>`)
        ) && `Links of the scheme ${scheme} would not open the app on both systems`,
    ),
    !manifest.includes('android:allowBackup="false"') &&
      "Android's backup would restore the wallet without usable keys",
    !manifest.includes('android:dataExtractionRules="@xml/secure_store_data_extraction_rules"') &&
      'A move to another Android phone would take the wallet along without usable keys',
    asksFor('SYSTEM_ALERT_WINDOW') && 'Android asks for SYSTEM_ALERT_WINDOW',
    asksFor('_LOCATION"', 'android:maxSdkVersion="30"') &&
      'Android asks for the location beyond Android 11, where a Ledger is found without it',
    (!usb.includes('RECEIVER_NOT_EXPORTED') || usb.includes('().registerReceiver(')) &&
      "Android 14 would refuse the receivers of the Ledger's USB module",
    usb.includes('EXTRA_PERMISSION_GRANTED') &&
      "The Ledger's USB module would never hear that it may use the cable",
    !/intent\.data = null\s+super\.onCreate/.test(
      generated('android/app/src/main/java/network/zun/wallet/MainActivity.kt'),
    ) && 'Android would follow an old link whenever the app is reopened from the recent apps',
    !generated('android/app/proguard-rules.pro').includes('-dontwarn java.awt.**') &&
      "Android's minifier would stop at the desktop classes that JNA names",
    !(released === 'signingConfigs.release' && /release \{[^}]*'ANDROID_KEYSTORE'/.test(gradle)) &&
      `An Android release would be signed with ${released}, not with a key of its own`,
    !(
      existsSync(join(scratch, 'android/app/google-services.json')) &&
      gradle.includes('google-services')
    ) && 'No notification would reach an Android phone',
    !Object.values(RECOVERY).every((file) => generated(file).includes(MARK)) &&
      'An update that ends on the error page at its first start would stay',
    !Object.values(PROGRESS).every((file) => generated(file).includes(PROGRESS_MARK)) &&
      "A stranger's picture could be downloaded for ever",
    !Object.values(SINKS).every((file) => generated(file).includes(SINKS_MARK)) &&
      'An endless answer would fill the memory',
    !ios && 'There is no iOS project',
  ].filter(Boolean);
  if (problems.length > 0) fail(problems.join('\n'));
  console.log('Both native projects are generated as configured.');
} finally {
  rmSync(scratch, { recursive: true, force: true });
}
