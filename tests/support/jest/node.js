module.exports = require('./endingTimers')(require('jest-environment-node').TestEnvironment);
