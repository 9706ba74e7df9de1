// Generates both native projects in a temporary folder and checks the results of the configuration.
import {
  cpSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { patchesWithoutEffect, runtimeVersionProblems } from './lib/nativePackages.mjs';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

// Must come first, as the temporary folder links to the installed node_modules and the expo
// command is found there.
await ensureInstalled();
const scratch = mkdtempSync(join(tmpdir(), 'zun-native-'));

/**
 * Goes in through SITE and must come out in Android's intent filter and in the iOS entitlements.
 */
const LINK_HOST = 'www.links.example';
const SCHEMES = ['zun', 'algorand', 'doveroredu', 'wc'];

const readGenerated = (path) => readFileSync(join(scratch, path), 'utf8');

const GOOGLE_SERVICES = 'push-services.json';
const UPDATES_URL = 'https://updates.example/manifest';
/**
 * Only compared as text, so it need not be a real certificate. It holds no character that XML
 * would escape, which would make the comparison fail.
 */
const CERTIFICATE = 'a certificate';
/**
 * A string, as it is passed in the environment and compared by === with the digits found in
 * Info.plist.
 */
const BUILD_NUMBER = '29000000';

const SITE = { EXPO_PUBLIC_UNIVERSAL_LINK_SITE: `https://${LINK_HOST}` };

/**
 * Runs in the temporary folder, so the projects are created there and not in the root. With
 * --clean, a second call starts afresh and keeps nothing of the settings of the first. A setting
 * given here overrides the same one in SITE.
 */
async function generate(settings) {
  const code = await run('expo', ['prebuild', '--no-install', '--clean'], {
    cwd: scratch,
    env: { CI: '1', ...SITE, ...settings },
  });
  if (code !== 0) fail('The native projects could not be generated; the lines above say why.');
}

/** Compares the update settings of the generated projects with the expected ones. */
function updateProblems(when, { enabled, url, certificate }) {
  const manifest = readGenerated('android/app/src/main/AndroidManifest.xml');
  const plist = readGenerated(`ios/ZunWallet/Supporting/Expo.plist`);
  // Each row holds the Android name, the iOS name and the expected value, and yields up to one
  // problem per system. An expected value of undefined means that the entry must be absent, since
  // a pattern without a match gives undefined, too. The iOS pattern reads both kinds of plist
  // values: a boolean by the name of its tag, such as false, and a string by its content, such as
  // NEVER.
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
  // The configuration is evaluated in this copy, so whatever it reads by a path within the project
  // has to be on this list.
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
  // A link spares copying the packages. Deleting the temporary folder removes the link, not what
  // it points to.
  symlinkSync(join(root, 'node_modules'), join(scratch, 'node_modules'));
  // The certificate setting is passed explicitly, so that one inherited from the shell can't
  // change this first run.
  await generate({ UPDATES_URL, UPDATES_CERTIFICATE: '' });
  // Has to be read now, because the next run replaces both projects.
  const unsigned = updateProblems('Without a certificate', { enabled: false });
  // The settings of the second run name this file and the next one, so both must exist before it.
  // All later checks look at the projects of that run.
  writeFileSync(join(scratch, 'updates.pem'), CERTIFICATE);
  writeFileSync(join(scratch, GOOGLE_SERVICES), '{}');
  await generate({
    UPDATES_URL,
    UPDATES_CERTIFICATE: 'updates.pem',
    GOOGLE_SERVICES,
    BUILD_NUMBER,
  });

  const manifest = readGenerated('android/app/src/main/AndroidManifest.xml');
  const ios = readdirSync(join(scratch, 'ios')).find((name) => name.endsWith('.xcodeproj'));
  // A line marked with "remove" asks for nothing: it tells Android's manifest merger to drop a
  // permission that a library brings along.
  const permissions = manifest
    .match(/<uses-permission[^>]*>/g)
    .filter((line) => !line.includes('tools:node="remove"'));
  // True if a line has the name but lacks the exception. A location permission limited by
  // android:maxSdkVersion="30" therefore passes below, while one without that limit is a problem.
  // The default exception is just a word that no permission line is expected to contain.
  const requestsPermission = (name, except = 'nothing') =>
    permissions.some((line) => line.includes(name) && !line.includes(except));
  // Without an Xcode project this gives an empty text, so that checks of iOS files report a
  // problem instead of throwing.
  const readIosFile = (name) =>
    ios ? readGenerated(`ios/${ios.replace('.xcodeproj', '')}/${name}`) : '';
  const entitlements = readIosFile(ios?.replace('.xcodeproj', '.entitlements'));
  // Takes only the first filter with autoVerify, up to its closing tag; the s flag lets the
  // pattern run across lines. All parts of the link must be in that one filter, as they would not
  // work together if spread over several.
  const verifiedLinks =
    manifest.match(/<intent-filter[^>]*autoVerify="true".*?<\/intent-filter>/s)?.[0] ?? '';
  const gradle = readGenerated('android/app/build.gradle');
  // Starts at buildTypes to pass over an earlier release block, such as the one within
  // signingConfigs. From "signingConfig signingConfigs.debug" it takes "signingConfigs.debug",
  // which the check below then names in its message.
  const released = gradle.match(/buildTypes \{.*?release \{.*?signingConfig (\S+)/s)?.[1];
  // Each check describes the faulty state: it gives its message if that applies and a falsy value
  // otherwise, which the filter at the end drops. So one run reports all problems together. A new
  // check must follow the same pattern, with the condition negated where something is required.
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
          readIosFile('Info.plist').includes(`<string>${scheme}</string>`)
        ) && `Links of the scheme ${scheme} would not open the app on both systems`,
    ),
    !manifest.includes('android:allowBackup="false"') &&
      "Android's backup would restore the wallet without usable keys",
    !manifest.includes('android:dataExtractionRules="@xml/secure_store_data_extraction_rules"') &&
      'A move to another Android phone would take the wallet along without usable keys',
    !(
      manifest.includes('android:supportsRtl="false"') &&
      /ExpoLocalization_supportsRTL<\/key>\s*<false\/>/.test(readIosFile('Info.plist'))
    ) && 'All screens would be mirrored on a phone in Arabic or Hebrew',
    requestsPermission('SYSTEM_ALERT_WINDOW') && 'Android asks for SYSTEM_ALERT_WINDOW',
    requestsPermission('RECORD_AUDIO') && 'Android asks for the microphone, which is never used',
    ...['Microphone', 'PhotoLibrary', 'PhotoLibraryAdd'].map(
      (what) =>
        !new RegExp(`NS${what}UsageDescription</key>\\s*<string>[^<]+`).test(
          readIosFile('Info.plist'),
        ) && `The App Store would refuse the release: NS${what}UsageDescription is missing`,
    ),
    !/READ_MEDIA_IMAGES"[^>]*tools:node="remove"/.test(manifest) &&
      'Google Play would refuse the release: expo-screen-capture adds READ_MEDIA_IMAGES',
    requestsPermission('_LOCATION"', 'android:maxSdkVersion="30"') &&
      'Android asks for the location beyond Android 11, where a Ledger is found without it',
    !/intent = android\.content\.Intent\(\)\s+super\.onCreate/.test(
      readGenerated('android/app/src/main/java/network/zun/wallet/MainActivity.kt'),
    ) && 'Android would follow an old link whenever the app is reopened from the recent apps',
    !readGenerated('android/app/proguard-rules.pro').includes('-dontwarn java.awt.**') &&
      "Android's minifier would stop at the desktop classes that JNA names",
    !(released === 'signingConfigs.release' && /release \{[^}]*'ANDROID_KEYSTORE'/.test(gradle)) &&
      `An Android release would be signed with ${released}, not with a key of its own`,
    !(
      existsSync(join(scratch, 'android/app/google-services.json')) &&
      gradle.includes('google-services')
    ) && 'No notification would reach an Android phone',
    !['com.google.firebase.messaging', 'expo.modules.notifications'].every((sender) =>
      manifest.includes(`${sender}.default_notification_icon" android:resource="@drawable/`),
    ) && 'Android would show notifications with a blank icon, and Android 8.0 would crash',
    !(
      gradle.includes(`versionCode ${BUILD_NUMBER}`) &&
      readIosFile('Info.plist').match(/CFBundleVersion<\/key>\s*<string>(\d+)/)?.[1] ===
        BUILD_NUMBER
    ) && 'A store would refuse the second release: its build number is not higher',
    ...patchesWithoutEffect(),
    ...runtimeVersionProblems(scratch, SITE),
    !ios && 'There is no iOS project',
  ].filter(Boolean);
  if (problems.length > 0) fail(problems.join('\n'));
  console.log('Both native projects are generated as configured.');
} finally {
  rmSync(scratch, { recursive: true, force: true });
}
