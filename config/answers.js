// How much of an answer a phone keeps.
const withPatchedSource = require('./withPatchedSource');

const FOLDER = 'node_modules/expo';
const SINKS = {
  android: `${FOLDER}/android/src/main/java/expo/modules/fetch/ResponseSink.kt`,
  ios: `${FOLDER}/ios/Expo/Fetch/ResponseSink.swift`,
};

/** In there, and in nothing else. */
const SINKS_MARK = 'nobody has more to say';

/**
 * The package collects an answer until it is whole: one that never ends would fill the phone's memory. `fetchBytes`
 * takes less than what is kept here, and so notices what was longer.
 */
const changes = {
  android: [
    [
      'bodyQueue.add(data)',
      `if (bodyQueue.sumOf { it.size } < 25000000) bodyQueue.add(data) // ${SINKS_MARK}`,
    ],
  ],
  ios: [
    [
      'bodyQueue.append(data)',
      `let size = bodyQueue.reduce(0) { $0 + $1.count }
    if size < 25_000_000 { bodyQueue.append(data) } // ${SINKS_MARK}`,
    ],
  ],
};

const withBoundedAnswers = (config) =>
  withPatchedSource(config, { files: SINKS, mark: SINKS_MARK, changes });

module.exports = { SINKS, SINKS_MARK, withBoundedAnswers };
