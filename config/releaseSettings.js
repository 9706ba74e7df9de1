// Checks the settings of a release, which `.env.example` lists.
const { existsSync, readFileSync } = require('node:fs');
const { join, resolve } = require('node:path');
const { parseEnv } = require('node:util');

const APP_ID = 'network.zun.wallet';

const DEVNET = 'EXPO_PUBLIC_DEVNET';

/** The platform whose releases are signed with this setting. Nothing else needs it. */
const signingPlatform = (name) => ({ ANDROID: 'android', APPLE: 'ios' })[name.split('_')[0]];

/** Settings that are commented out in the example are optional. */
function listSettings() {
  const example = readFileSync(join(__dirname, '../.env.example'), 'utf8');
  return [...example.matchAll(/^(# )?([A-Z][A-Z\d_]+)=/gm)].map(([, comment, name = '']) => ({
    name,
    isOptional: Boolean(comment),
  }));
}

/** Optional settings that must be set together. */
const pairs = [['UPDATES_URL', 'UPDATES_CERTIFICATE']];
const findPartner = (name) =>
  pairs.find((pair) => pair.includes(name))?.find((one) => one !== name);

const isLocal = (host) => /^(localhost|127\.[\d.]+|0\.0\.0\.0|10\.0\.2\.2|\[::1\])$/.test(host);

const address = (protocol, end) => (value) =>
  URL.canParse(value) &&
  new URL(value).protocol === protocol &&
  !isLocal(new URL(value).hostname) &&
  end.test(value);

const matches = (pattern) => (value) => pattern.test(value);

const fromRoot = (path) => resolve(__dirname, '..', path);

/** Whether the google-services.json exists and contains the app's Android package name. */
function isValidGoogleServices(path) {
  try {
    const { client } = JSON.parse(readFileSync(fromRoot(path), 'utf8'));
    return client.some((one) => one.client_info.android_client_info.package_name === APP_ID);
  } catch {
    return false;
  }
}

/** Refuses unquoted values with a #, as it starts a comment and would cut off a password. */
function parseSettings(text) {
  const cut = [...text.matchAll(/^[^\S\n]*(\w+)[^\S\n]*=(?![^\S\n]*["'`])[^#\n]*(?<!\s)#/gm)];
  if (cut.length === 0) return parseEnv(text);
  throw new Error(`A value with a # needs quotes: ${cut.map(([, name]) => name).join(', ')}`);
}

/** The format of a setting depends on the end of its name. The first match applies. */
const formats = [
  [/_GENESIS_HASH$/, '32 bytes in base64', matches(/^[A-Za-z\d+/]{43}=$/)],
  [/_ON_ALGORAND$/, 'an asset id', matches(/^[1-9]\d{0,14}$/)],
  [/_REFERRER$/, 'the address of an account', matches(/^[A-Z2-7]{58}$/)],
  [/^GOOGLE_SERVICES$/, `the path of a google-services.json for ${APP_ID}`, isValidGoogleServices],
  [/_KEYSTORE$/, 'the path of a keystore', (path) => existsSync(fromRoot(path))],
  [/_PASSWORD$/, 'a text', matches(/./)],
  [/_(KEY|ID|HANDLE|CERTIFICATE|ALIAS)$/, 'a text without blanks', matches(/^\S+$/)],
  [/_RELAY$/, 'a public wss:// address', address('wss:', /^\S+$/)],
  [
    /_LINK_SITE$/,
    'a public https:// address without a path',
    address('https:', /^https:\/\/[\w.-]+$/),
  ],
  [/_GATEWAY$/, 'a public https:// address that ends in /', address('https:', /^\S+\/$/)],
  [/$/, 'a public https:// address without a / at its end', address('https:', /^\S+[^\s/]$/)],
];

/** Lists the problems of these variables. The bundler calls this without a platform. */
function releaseProblems(variables, platform) {
  return listSettings().flatMap(({ name, isOptional }) => {
    const value = variables[name];
    const signing = signingPlatform(name);
    if (variables[DEVNET] && !signing) {
      return value ? `${name} is set, but ${DEVNET} asks for the devnet` : [];
    }
    const partner = findPartner(name);
    if (!value && partner && variables[partner]) return `${name} is missing beside ${partner}`;
    const mayBeMissing = signing ? platform !== signing : isOptional;
    if (!value) return mayBeMissing ? [] : `${name} is missing`;
    const [, form, isWellFormed] = formats.find(([ending]) => ending.test(name));
    return isWellFormed(value) ? [] : `${name} must be ${form}`;
  });
}

function assertRelease(variables, platform) {
  const problems = releaseProblems(variables, platform);
  if (problems.length === 0) return;
  const error = new Error(
    `The settings of this release are incomplete:\n  ${problems.join('\n  ')}\n` +
      `Set every variable of .env.example, or only ${DEVNET} to a devnet's address.`,
  );
  error.stack = error.message;
  throw error;
}

module.exports = { APP_ID, assertRelease, listSettings, parseSettings, releaseProblems };
