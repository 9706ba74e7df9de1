// How long an update is on trial.
const withPatchedSource = require('./withPatchedSource');

const FOLDER = 'node_modules/expo-updates';
const RECOVERY = {
  android: `${FOLDER}/android/src/main/java/expo/modules/updates/errorrecovery/ErrorRecovery.kt`,
  ios: `${FOLDER}/ios/EXUpdates/ErrorRecovery.swift`,
};

/** In there, and in nothing else. */
const MARK = 'on trial for a minute';

/**
 * The package takes an update for good once anything is drawn, an empty view too, and never goes back to the one
 * before. Here that takes a minute: time to unlock the app and to see its first screen. `services/updates/trial`
 * ends the start of an update that fails in it.
 */
const changes = {
  android: [
    [
      /(if \(name == ReactMarkerConstants\.CONTENT_APPEARED\) \{\s+)handleContentAppeared\(\)/,
      `$1// ${MARK}\n      handler.postDelayed({ handleContentAppeared() }, 60000)`,
    ],
  ],
  ios: [
    [
      '@objc private func handleContentDidAppear() {\n',
      `@objc private func handleContentDidAppear() {
    // ${MARK}
    errorRecoveryQueue.asyncAfter(deadline: DispatchTime.now() + .seconds(60)) {
      self.handleGoodStart()
    }
  }

  private func handleGoodStart() {
`,
    ],
  ],
};

const withUpdatesOnTrial = (config) =>
  withPatchedSource(config, { files: RECOVERY, mark: MARK, changes });

module.exports = { MARK, RECOVERY, withUpdatesOnTrial };
