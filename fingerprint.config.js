// What an update must agree on with the app it is for: the native packages, their patches, and the text of the
// configuration. Not what that makes of a release's settings: Expo reads them differently for an app and for an update.
const { readFileSync } = require('node:fs');
const { join } = require('node:path');

/** @type {import('expo/fingerprint').Config} */
module.exports = {
  sourceSkips: [
    'ExpoConfigAll',
    'PackageJsonAndroidAndIosScriptsIfNotContainRun',
    'AutolinkingConfigPaths',
  ],
  extraSources: ['app.config.ts', 'config/android.js'].map((file) => ({
    type: 'contents',
    id: file,
    contents: readFileSync(join(__dirname, file), 'utf8'),
    reasons: ['configuration'],
  })),
};
