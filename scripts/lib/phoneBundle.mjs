import { readFileSync, renameSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './tools.mjs';

/**
 * Compiles the bundle to bytecode as `expo export` does, to see that it can be: the tests run the JavaScript itself.
 * NO_BYTECODE=1 skips that, as it takes longer than the rest. The bundle gets the time when the build began, as it may
 * lack what was saved later (see `isUpToDate`).
 */
export async function finishBundle(folder, platform, startedAt) {
  // Another build may have left its `bundle.js` here meanwhile
  const { fileMetadata } = JSON.parse(readFileSync(join(folder, 'metadata.json'), 'utf8'));
  const exported = join(folder, fileMetadata[platform].bundle);
  const bundle = join(folder, 'bundle.js');
  if (!process.env.NO_BYTECODE) {
    const { buildHermesBundleAsync } =
      await import('@expo/metro-config/build/serializer/exportHermes.js');
    const code = readFileSync(exported, 'utf8');
    await buildHermesBundleAsync({ projectRoot: root, filename: exported, code, minify: true });
  }
  renameSync(exported, bundle);
  utimesSync(bundle, startedAt, startedAt);
}
