const { readFileSync, writeFileSync } = require('node:fs');

/** Changes a package's native source once; `mark` is in the changed one only. A change that finds nothing fails. */
module.exports = function patchSource(file, mark, changes) {
  let source = readFileSync(file, 'utf8');
  if (source.includes(mark)) return;
  for (const [found, replacement] of changes) {
    const changed = source.replace(found, replacement);
    if (changed === source) throw new Error(`${file} no longer holds ${found}`);
    source = changed;
  }
  writeFileSync(file, source);
};
