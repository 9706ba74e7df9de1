module.exports = require('./clearTimers')(require('jest-environment-node').TestEnvironment);
