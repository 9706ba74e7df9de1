const { testEnvironment } = require('jest-expo/jest-preset');

module.exports = require('./clearTimers')(require(testEnvironment));
