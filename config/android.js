// What the Android project needs beyond what the libraries' own plugins do.
const {
  withAndroidManifest,
  withAppBuildGradle,
  withMainActivity,
} = require('expo/config-plugins');

/** Up to Android 11 a search for Bluetooth devices asks for the location; later versions don't need it. */
const withLocationOnlyOnOldPhones = (config) =>
  withAndroidManifest(config, (native) => {
    for (const { $ } of native.modResults.manifest['uses-permission-sdk-23'] ?? []) {
      Object.assign($, { 'android:maxSdkVersion': '30' });
    }
    return native;
  });

/**
 * Reopened from the list of recent apps, the activity still carries the link that once started it: the same
 * payment would be proposed again, and a long used connection would fail.
 */
const withLinksTakenOnce = (config) =>
  withMainActivity(config, (native) => {
    const { modResults } = native;
    modResults.contents = modResults.contents.replace(
      /^( *)super\.onCreate\(/m,
      `$1val isReopened = (intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
$1if (isReopened || savedInstanceState != null) intent.data = null
$&`,
    );
    return native;
  });

/**
 * The template signs releases with a key that everybody has: any app could then take this one's place, and read
 * its keys. Without a key of its own a release ends at the file that isn't there.
 */
const withReleaseKey = (config) =>
  withAppBuildGradle(config, (native) => {
    const { modResults } = native;
    const signed = modResults.contents
      .replace(/(buildTypes \{[^]*?release \{[^]*?signingConfigs\.)debug/, '$1release')
      .replace(
        /signingConfigs \{/,
        `$&
        release {
            def keystore = System.getenv('ANDROID_KEYSTORE') ?: 'ANDROID_KEYSTORE is not set'
            storeFile rootDir.toPath().resolveSibling(keystore).toFile()
            storePassword System.getenv('ANDROID_KEYSTORE_PASSWORD') ?: ''
            keyAlias System.getenv('ANDROID_KEY_ALIAS') ?: ''
            keyPassword System.getenv('ANDROID_KEYSTORE_PASSWORD') ?: ''
        }`,
      );
    if (!signed.includes('signingConfigs.release')) {
      throw new Error('The project signs its releases in a way that this plugin does not know');
    }
    modResults.contents = signed;
    return native;
  });

const withAndroid = (config) =>
  withReleaseKey(withLinksTakenOnce(withLocationOnlyOnOldPhones(config)));

module.exports = { withAndroid };
