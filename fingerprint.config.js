// The runtime version of an update must equal that of the installed app. It is computed from the native packages,
// their patches and the source of the configuration, but not from the evaluated configuration, which differs between a
// release build and an update, nor from files that no build contains.
const { readFileSync } = require('node:fs');
const { join } = require('node:path');

/** @type {import('expo/fingerprint').Config} */
module.exports = {
  sourceSkips: ['ExpoConfigAll', 'PackageJsonScriptsAll', 'GitIgnore', 'AutolinkingConfigPaths'],
  extraSources: ['app.config.ts', 'config/android.js'].map((file) => ({
    type: 'contents',
    id: file,
    contents: readFileSync(join(__dirname, file), 'utf8'),
    reasons: ['configuration'],
  })),
};
