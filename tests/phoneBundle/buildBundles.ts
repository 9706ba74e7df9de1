import { buildIfOutdated } from '../../scripts/lib/build.mjs';

/** Jest runs this once, and only if tests of this folder were chosen. */
export default async function buildBundles() {
  const env = {
    NO_BYTECODE: '1',
    // Jest's own settings would be compiled into the bundle
    NODE_ENV: 'production',
    EXPO_PUBLIC_USE_RN_FETCH: undefined,
  };
  for (const os of ['android', 'ios'])
    if (!(await buildIfOutdated(os, env)))
      throw new Error(`The bundle for ${os} could not be built`);
}
