// npm run release:android, release:ios: checks the settings, makes the native project anew and builds it.
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { assertRelease, listSettings } from '../config/releaseSettings.js';
import { ensureInstalled, fail, root, run } from './lib/tools.mjs';

const SETTINGS = '.env.production';
const [platform, ...options] = process.argv.slice(2);

await ensureInstalled();

const file = join(root, SETTINGS);
const written = existsSync(file) ? parseEnv(readFileSync(file, 'utf8')) : {};
const named = ['EXPO_PUBLIC_DEVNET', ...listSettings().map(({ name }) => name)];
const settings = Object.fromEntries(
  named.map((name) => [name, process.env[name] ?? written[name]]).filter(([, value]) => value),
);
try {
  assertRelease(settings, platform);
} catch (error) {
  fail(error.message);
}

const env = { ...settings, __EXPO_CONFIG_MODE: 'production' };
async function step(command, args, cwd) {
  if ((await run(command, args, { cwd, env })) !== 0) {
    fail(`The release for ${platform} was not built; the lines above say why.`);
  }
}

// Expo keeps a native project that is there: what a development build left would lack the release's settings
await step('expo', ['prebuild', '--clean', '--no-install', '--platform', platform]);
if (platform === 'ios') await step('expo', ['run:ios', '--configuration', 'Release', ...options]);
else {
  const native = join(root, 'android');
  await step(
    join(native, 'gradlew'),
    ['app:assembleRelease', 'app:bundleRelease', ...options],
    native,
  );
  console.log('\nDone: android/app/build/outputs/apk/release/ and …/bundle/release/');
}
