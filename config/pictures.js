// How large a stranger's picture may be.
const withPatchedSource = require('./withPatchedSource');

const FOLDER = 'node_modules/expo-image';
const PROGRESS = {
  android: `${FOLDER}/android/src/main/java/expo/modules/image/events/OkHttpProgressListener.kt`,
  ios: `${FOLDER}/ios/ImageView.swift`,
};

/** In there, and in nothing else. */
const PROGRESS_MARK = 'whether the length is known or not';

/**
 * The package tells how far a download is only when its server says how long it is. `OutsidePicture` has to know in
 * any case: a server that keeps quiet could send for ever.
 */
const changes = {
  android: [['if (contentLength <= 0 || done) {', `if (done) { // ${PROGRESS_MARK}`]],
  ios: [
    ['if expectedSize <= 0 {', `if receivedSize <= 0 { // ${PROGRESS_MARK}`],
    [
      'Double(receivedSize) / Double(expectedSize)',
      'Double(receivedSize) / Double(max(receivedSize, expectedSize))',
    ],
  ],
};

const withBoundedPictures = (config) =>
  withPatchedSource(config, { files: PROGRESS, mark: PROGRESS_MARK, changes });

module.exports = { PROGRESS, PROGRESS_MARK, withBoundedPictures };
