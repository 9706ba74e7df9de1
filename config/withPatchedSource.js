const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');

/**
 * Changes a package's native source before the native projects are built. `files` has its path in the project for each
 * platform, and `changes` what is replaced there. It is done once: `mark` is in the changed source only. A change
 * that finds nothing fails.
 */
module.exports = (config, { files, mark, changes }) =>
  Object.entries(files).reduce(
    (patched, [platform, file]) =>
      withDangerousMod(patched, [
        platform,
        (native) => {
          patchSource(join(native.modRequest.projectRoot, file), mark, changes[platform]);
          return native;
        },
      ]),
    config,
  );

function patchSource(file, mark, changes) {
  let source = readFileSync(file, 'utf8');
  if (source.includes(mark)) return;
  for (const [found, replacement] of changes) {
    const changed = source.replace(found, replacement);
    if (changed === source) throw new Error(`${file} no longer holds ${found}`);
    source = changed;
  }
  writeFileSync(file, source);
}
