// A release names its world or does not build. `.env.example` is the list of what it has to name.
const { existsSync, readFileSync } = require('node:fs');
const { join, resolve } = require('node:path');
const { parseEnv } = require('node:util');

const APP_ID = 'network.zun.wallet';

const DEVNET = 'EXPO_PUBLIC_DEVNET';

/** Which system's releases are signed with it. Neither the bundle nor the other system's release needs it. */
const signedWith = (name) => ({ ANDROID: 'android', APPLE: 'ios' })[name.split('_')[0]];

/** A line that is commented out names a setting that may be left out. */
function listSettings() {
  const example = readFileSync(join(__dirname, '../.env.example'), 'utf8');
  return [...example.matchAll(/^(# )?([A-Z][A-Z\d_]+)=/gm)].map(([, comment, name = '']) => ({
    name,
    isOptional: Boolean(comment),
  }));
}

/** Optional settings that are of no use, or unsafe, without each other. */
const pairs = [['UPDATES_URL', 'UPDATES_CERTIFICATE']];
const partnerOf = (name) => pairs.find((pair) => pair.includes(name))?.find((one) => one !== name);

const isLocal = (host) => /^(localhost|127\.[\d.]+|0\.0\.0\.0|10\.0\.2\.2|\[::1\])$/.test(host);

const address = (protocol, end) => (value) =>
  URL.canParse(value) &&
  new URL(value).protocol === protocol &&
  !isLocal(new URL(value).hostname) &&
  end.test(value);

const matches = (pattern) => (value) => pattern.test(value);

const fromRoot = (path) => resolve(__dirname, '..', path);

/** Whether the push service's file is there and knows the app under its name on Android. */
function namesTheApp(path) {
  try {
    const { client } = JSON.parse(readFileSync(fromRoot(path), 'utf8'));
    return client.some((one) => one.client_info.android_client_info.package_name === APP_ID);
  } catch {
    return false;
  }
}

/** What a settings file holds. An unquoted # begins a comment: it would cut a password short. */
function parseSettings(text) {
  const cut = [...text.matchAll(/^[^\S\n]*(\w+)[^\S\n]*=(?![^\S\n]*["'`])[^#\n]*(?<!\s)#/gm)];
  if (cut.length === 0) return parseEnv(text);
  throw new Error(`A value with a # needs quotes: ${cut.map(([, name]) => name).join(', ')}`);
}

/** By the end of a setting's name; the first that fits holds. */
const forms = [
  [/_GENESIS_HASH$/, '32 bytes in base64', matches(/^[A-Za-z\d+/]{43}=$/)],
  [/_ON_ALGORAND$/, 'an asset id', matches(/^[1-9]\d{0,14}$/)],
  [/_REFERRER$/, 'the address of an account', matches(/^[A-Z2-7]{58}$/)],
  [/^GOOGLE_SERVICES$/, `the path of a google-services.json for ${APP_ID}`, namesTheApp],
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

/** Everything that keeps these variables from making a release, a line each. The bundler knows no platform. */
function releaseProblems(variables, platform) {
  return listSettings().flatMap(({ name, isOptional }) => {
    const value = variables[name];
    const signing = signedWith(name);
    if (variables[DEVNET] && !signing) {
      return value ? `${name} is set, but ${DEVNET} asks for the devnet` : [];
    }
    const partner = partnerOf(name);
    if (!value && partner && variables[partner]) return `${name} is missing beside ${partner}`;
    const mayLack = signing ? platform !== signing : isOptional;
    if (!value) return mayLack ? [] : `${name} is missing`;
    const [, form, isWellFormed] = forms.find(([ending]) => ending.test(name));
    return isWellFormed(value) ? [] : `${name} must be ${form}`;
  });
}

function assertRelease(variables, platform) {
  const problems = releaseProblems(variables, platform);
  if (problems.length === 0) return;
  const error = new Error(
    `This release does not know its world:\n  ${problems.join('\n  ')}\n` +
      `Name every setting of .env.example, or set nothing but ${DEVNET} to a devnet's address.`,
  );
  error.stack = error.message;
  throw error;
}

module.exports = { APP_ID, assertRelease, listSettings, parseSettings, releaseProblems };
