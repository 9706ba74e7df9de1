// Changes to the generated Android project that no library's config plugin makes.
const {
  withAndroidManifest,
  withAppBuildGradle,
  withMainActivity,
} = require('expo/config-plugins');

/** Only Android 11 and earlier need the location permission to scan for Bluetooth devices. */
const withLocationUpToAndroid11 = (config) =>
  withAndroidManifest(config, (native) => {
    for (const { $ } of native.modResults.manifest['uses-permission-sdk-23'] ?? []) {
      Object.assign($, { 'android:maxSdkVersion': '30' });
    }
    return native;
  });

/**
 * When the app is reopened from the list of recent apps, or after the system had ended it, Android passes the link or
 * the notification that first started it again. The app would then propose the same payment again, or fail to open an
 * old connection. An old notification would also take the place of the one that was tapped now.
 */
const withLinksOpenedOnce = (config) =>
  withMainActivity(config, (native) => {
    const { modResults } = native;
    modResults.contents = modResults.contents.replace(
      /^( *)super\.onCreate\(/m,
      `$1val isReopened = (intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
$1if (isReopened || savedInstanceState != null) intent = android.content.Intent()
$&`,
    );
    return native;
  });

/**
 * The template signs releases with the public debug key, with which anybody could replace the app and read its data.
 * This plugin uses the release key instead. Without one the build fails because the keystore is missing.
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
  withReleaseKey(withLinksOpenedOnce(withLocationUpToAndroid11(config)));

module.exports = { withAndroid };
