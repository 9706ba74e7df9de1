// npm run release:android, release:ios: checks the settings, generates the native project and builds it for the store.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { assertRelease, listSettings, parseSettings } from '../config/releaseSettings.js';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

const SETTINGS = '.env.production';
const [platform, ...options] = process.argv.slice(2);

await ensureInstalled();

const file = join(root, SETTINGS);
let settings;
try {
  const written = existsSync(file) ? parseSettings(readFileSync(file, 'utf8')) : {};
  const named = ['EXPO_PUBLIC_DEVNET', ...listSettings().map(({ name }) => name)];
  settings = Object.fromEntries(
    named.map((name) => [name, process.env[name] ?? written[name]]).filter(([, value]) => value),
  );
  assertRelease(settings, platform);
} catch (error) {
  fail(error.message);
}

/** The minutes since 1970, as stores require a higher number for each release. */
const buildNumber = String(Math.floor(Date.now() / 60_000));
console.log(`Building for ${platform}, build number ${buildNumber}`);

const env = { ...settings, BUILD_NUMBER: buildNumber, __EXPO_CONFIG_MODE: 'production' };
const native = join(root, platform);
async function step(command, args, cwd = native) {
  if ((await run(command, args, { cwd, env })) !== 0) {
    fail(`The release for ${platform} was not built; the lines above say why.`);
  }
}

// A package that was installed again may have lost its patch
await step('patch-package', ['--error-on-fail'], root);
// `--clean`, because Expo would keep the project of a development build, which lacks the release's settings
await step('expo', ['prebuild', '--clean', '--no-install', '--platform', platform], root);
if (platform === 'ios') {
  await step('pod', ['install']);
  const workspace = readdirSync(native).find((name) => name.endsWith('.xcworkspace'));
  const scheme = workspace.replace('.xcworkspace', '');
  const project = ['-workspace', workspace, '-scheme', scheme];
  const archive = ['-archivePath', 'build/release.xcarchive', '-allowProvisioningUpdates'];
  const target = ['-configuration', 'Release', '-destination', 'generic/platform=iOS'];
  const store = ['-exportPath', 'build', '-exportOptionsPlist', '../config/exportOptions.plist'];
  await step('xcodebuild', ['archive', ...project, ...target, ...archive, ...options]);
  await step('xcodebuild', ['-exportArchive', ...archive, ...store]);
  console.log('\nDone: the .ipa in ios/build/, for App Store Connect');
} else {
  await step(join(native, 'gradlew'), ['app:assembleRelease', 'app:bundleRelease', ...options]);
  console.log('\nDone: android/app/build/outputs/apk/release/ and …/bundle/release/');
}
