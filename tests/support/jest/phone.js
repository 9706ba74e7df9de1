const { testEnvironment } = require('jest-expo/jest-preset');

module.exports = require('./endingTimers')(require(testEnvironment));
