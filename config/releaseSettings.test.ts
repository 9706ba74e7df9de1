/*
 * Tests the checks that a release must pass, using the settings of the real .env.example. When the
 * module loads, each required setting gets a well-formed value, and together these make
 * `complete`. Several tests spread `complete` and override a setting or two, so that a reported
 * problem can only come from the override. The last test runs metro.config.js in a process of its
 * own.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { APP_ID, listSettings, parseSettings, releaseProblems } from './releaseSettings';

const root = join(__dirname, '..');
const required = listSettings().filter(({ isOptional }) => !isOptional);

/**
 * The paths in here are absolute, so `resolve` in the checks leaves them as they are.
 */
const folder = mkdtempSync(join(tmpdir(), 'zun-release-'));
function writeGoogleServices(appId: string): string {
  const path = join(folder, `${appId}.json`);
  const client = [{ client_info: { android_client_info: { package_name: appId } } }];
  writeFileSync(path, JSON.stringify({ client }));
  return path;
}

/**
 * As in `formats`, the first match applies. The last pattern fits every name, so `find` below
 * never returns undefined. The lengths matter: 32 bytes give 43 characters and a =, and 52 + 6
 * characters make the 58 of an address.
 */
const examples: [RegExp, string][] = [
  [/^GOOGLE_SERVICES$/, writeGoogleServices(APP_ID)],
  [/_GENESIS_HASH$/, Buffer.alloc(32, 7).toString('base64')],
  [/_ON_ALGORAND$/, '2320775'],
  [/_REFERRER$/, 'A'.repeat(52) + 'Y5HFKQ'],
  [/_RELAY$/, 'wss://relay.example'],
  [/_LINK_SITE$/, 'https://www.site.example'],
  [/_GATEWAY$/, 'https://pictures.example/ipfs/'],
  [/$/, 'https://service.example/v1'],
];
const complete = Object.fromEntries(
  required.map(({ name }) => [name, examples.find(([ending]) => ending.test(name))![1]]),
);

test('.env.example lists exactly the settings that the app reads', () => {
  const sources = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .map((file) => join('src', file));
  // The second form finds the Gradle code inside config/android.js. A name that is computed or
  // destructured would escape the pattern.
  const read = [...sources, 'app.config.ts', 'config/android.js'].flatMap((file) =>
    [...readFileSync(join(root, file), 'utf8').matchAll(/(?:process\.env\.|getenv\(')(\w+)/g)].map(
      (at) => at[1],
    ),
  );
  const listed = listSettings().map(({ name }) => name);
  expect(new Set(read)).toEqual(new Set([...listed, 'EXPO_PUBLIC_DEVNET', 'BUILD_NUMBER']));
});

test('complete settings are valid, and so is the devnet alone', () => {
  expect(releaseProblems(complete)).toEqual([]);
  expect(releaseProblems({ EXPO_PUBLIC_DEVNET: 'http://localhost:4600' })).toEqual([]);
});

// Each row breaks one rule. The hash, for example, has 32 characters, which hold 24 bytes, where
// 32 bytes need 44.
test.each([
  ['EXPO_PUBLIC_ZUN_ALGOD', undefined],
  ['EXPO_PUBLIC_ZUN_ALGOD', ''],
  ['EXPO_PUBLIC_ZUN_ALGOD', 'node.example'],
  ['EXPO_PUBLIC_ZUN_ALGOD', 'http://node.example'],
  ['EXPO_PUBLIC_ZUN_ALGOD', 'https://localhost:4600/zun/algod'],
  ['EXPO_PUBLIC_LODAN', 'https://lodan.example/'],
  ['EXPO_PUBLIC_IPFS_GATEWAY', 'https://pictures.example/ipfs'],
  ['EXPO_PUBLIC_ZUN_GENESIS_HASH', 'io4eR55+Nqe3vhIQnX+3Fs7fUgzb7yrO'],
  ['EXPO_PUBLIC_ZUN_ON_ALGORAND', 'ZUN'],
  ['GOOGLE_SERVICES', 'missing.json'],
  ['GOOGLE_SERVICES', writeGoogleServices('another.app')],
  ['ANDROID_KEYSTORE', 'missing.keystore'],
])('%s is reported when it is %p', (name, value) => {
  // Exactly one problem may come back. Without a platform a keystore may be missing, but one that
  // is set is still checked.
  expect(releaseProblems({ ...complete, [name]: value })).toEqual([expect.stringContaining(name)]);
});

test('updates need both the URL and the certificate', () => {
  const url = { UPDATES_URL: 'https://updates.example/manifest' };
  const certificate = { UPDATES_CERTIFICATE: 'certificates/updates.pem' };
  expect(releaseProblems({ ...complete, ...url, ...certificate })).toEqual([]);
  expect(releaseProblems({ ...complete, ...url })).toEqual([
    expect.stringMatching(/^UPDATES_CERTIFICATE is missing/),
  ]);
  expect(releaseProblems({ ...complete, ...certificate })).toEqual([
    expect.stringMatching(/^UPDATES_URL is missing/),
  ]);
});

test('each platform needs its signing settings, even for the devnet', () => {
  // The keystore check only asks whether the file exists, so a JSON file will do. The keys keep
  // the order of .env.example, as the lists of problems are compared in order.
  const signing = {
    android: {
      ANDROID_KEYSTORE: writeGoogleServices('any.file'),
      ANDROID_KEY_ALIAS: 'release',
      ANDROID_KEYSTORE_PASSWORD: 'a long one',
    },
    ios: { APPLE_TEAM_ID: 'A1B2C3D4E5' },
  };
  for (const settings of [complete, { EXPO_PUBLIC_DEVNET: 'http://localhost:4600' }]) {
    for (const [system, own] of Object.entries(signing)) {
      expect(releaseProblems(settings, system)).toEqual(
        Object.keys(own).map((name) => `${name} is missing`),
      );
      expect(releaseProblems({ ...settings, ...own }, system)).toEqual([]);
    }
  }
});

test('an unquoted # in a value is refused, but not in quotes or before a comment', () => {
  const fine = 'A="a#b"\nB=\'#\'\nC=c # why\nD= # later\n# E=e#e\nF=f';
  expect(parseSettings(fine)).toEqual({ A: 'a#b', B: '#', C: 'c', D: '', F: 'f' });
  // A name refused in `fine` would stand before PASSWORD in the message and break the match.
  for (const line of ['PASSWORD=a#b', 'PASSWORD=#b', 'PASSWORD = a b#c'])
    expect(() => parseSettings(`${fine}\n${line}`)).toThrow('needs quotes: PASSWORD');
});

test('settings for a real network and for the devnet exclude each other', () => {
  const half = {
    EXPO_PUBLIC_DEVNET: 'http://localhost:4600',
    EXPO_PUBLIC_ZUN_ALGOD: 'https://node.example',
  };
  expect(releaseProblems(half)).toEqual([expect.stringContaining('EXPO_PUBLIC_ZUN_ALGOD')]);
});

test('without settings the bundler refuses a release and lists what is missing', () => {
  // Only NODE_ENV is passed on, so the shell's own settings can't hide a missing one. The error's
  // message includes what the process wrote to stderr.
  const load = () =>
    execFileSync(process.execPath, ['metro.config.js'], {
      cwd: root,
      env: { NODE_ENV: 'production' },
      stdio: 'pipe',
    });
  expect(load).toThrow(new RegExp(required.map(({ name }) => `${name} is missing`).join('\\s+')));
});
