const MAX_LINES = 12;

/** Prints only a few lines of each failure, without React's component trees. */
module.exports = class ShortReporter {
  onTestResult({ path }, { testResults, testExecError }) {
    const failed = testResults.filter(({ status }) => status === 'failed');
    if (testExecError && failed.length === 0)
      this.printFailure(path, 'does not run', testExecError.message);
    for (const { fullName, failureMessages } of failed)
      this.printFailure(path, fullName, failureMessages.join('\n'));
  }

  printFailure(path, name, message) {
    const lines = message
      .replace(/\x1b\[\d*m/g, '')
      .split('\n')
      .filter((line) => line.trim() && !/^\s*(<|>|\/>|at .*node_modules)/.test(line));
    console.log(`\n✗ ${path}\n  ${name}\n    ${lines.slice(0, MAX_LINES).join('\n    ')}`);
  }

  onRunComplete(_, { numPassedTests, numFailedTests }) {
    console.log(`${numPassedTests} tests passed, ${numFailedTests} failed`);
  }
};
