// What the Android project needs beyond what the libraries' own plugins do.
const {
  withAndroidManifest,
  withAppBuildGradle,
  withMainActivity,
} = require('expo/config-plugins');
const withPatchedSource = require('./withPatchedSource');

const USB_MODULE =
  'node_modules/@ledgerhq/react-native-hid/android/src/main/java/com/ledgerwallet/hid/ReactHIDModule.java';

/**
 * Android 14 refuses a receiver that doesn't say whether it is exported, and adds no answer to an immutable
 * intent. This can go once the package registers with a flag and asks `hasPermission` itself.
 */
const usbChanges = [
  [/getReactApplicationContext\(\)\.registerReceiver\(/g, 'registerPrivately('],
  [/new Intent\(ACTION_USB_PERMISSION\)/, '$&.setPackage(rAppContext.getPackageName())'],
  [/registerBroadcastReceiver\(p\)/, 'registerBroadcastReceiver(device, p)'],
  [/(registerBroadcastReceiver\()(final Promise)/, '$1final UsbDevice device, $2'],
  [/ *UsbDevice device = intent\.getParcelableExtra.*\n/, ''],
  [/intent\.getBooleanExtra\(.*?, false\)/, 'getUsbManager().hasPermission(device)'],
  [
    /}\s*$/,
    `
    private void registerPrivately(BroadcastReceiver receiver, IntentFilter filter) {
        Context context = getReactApplicationContext();
        if (android.os.Build.VERSION.SDK_INT >= 33) {
            context.registerReceiver(receiver, filter, Context.RECEIVER_NOT_EXPORTED);
        } else {
            context.registerReceiver(receiver, filter);
        }
    }
}
`,
  ],
];

const withLedgerByCable = (config) =>
  withPatchedSource(config, {
    files: { android: USB_MODULE },
    mark: 'registerPrivately',
    changes: { android: usbChanges },
  });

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
  withReleaseKey(withLinksTakenOnce(withLedgerByCable(withLocationOnlyOnOldPhones(config))));

module.exports = { USB_MODULE, withAndroid };
