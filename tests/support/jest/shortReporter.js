const LONGEST = 12;

/** Each failure in a few lines: React's whole trees bury what went wrong. */
module.exports = class ShortReporter {
  onTestResult({ path }, { testResults, testExecError }) {
    const failed = testResults.filter(({ status }) => status === 'failed');
    if (testExecError && failed.length === 0)
      this.tell(path, 'does not run', testExecError.message);
    for (const { fullName, failureMessages } of failed)
      this.tell(path, fullName, failureMessages.join('\n'));
  }

  tell(path, name, message) {
    const lines = message
      .replace(/\x1b\[\d*m/g, '')
      .split('\n')
      .filter((line) => line.trim() && !/^\s*(<|>|\/>|at .*node_modules)/.test(line));
    console.log(`\n✗ ${path}\n  ${name}\n    ${lines.slice(0, LONGEST).join('\n    ')}`);
  }

  onRunComplete(_, { numPassedTests, numFailedTests }) {
    console.log(`${numPassedTests} tests passed, ${numFailedTests} failed`);
  }
};
