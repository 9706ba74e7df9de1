// Checks native packages and their patches for `prebuild.mjs`.
import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, toolEnvironment } from './tools.mjs';

const runCommand = (command, args, env) =>
  execFileSync(command, args, { cwd: root, encoding: 'utf8', env: { ...toolEnvironment, ...env } });

/** Finds patches to native sources that are not compiled, because their package contains a prebuilt library. */
export function patchesWithoutEffect() {
  const autolinking = ['-e', "require('expo/bin/autolinking')", 'expo-modules-autolinking'];
  const { configuration } = JSON.parse(
    runCommand('node', [...autolinking, 'resolve', '--platform', 'android', '--json']),
  );
  const fromSource = configuration?.buildFromSource ?? [];
  return readdirSync(join(root, 'patches'))
    .map((patch) => patch.replace(/\+[^+]+$/, '').replaceAll('+', '/'))
    .filter((name) => {
      const folder = join(root, 'node_modules', name);
      const module = join(folder, 'expo-module.config.json');
      const isBuiltAlready =
        existsSync(join(folder, 'prebuilds')) ||
        (existsSync(module) && JSON.parse(readFileSync(module, 'utf8')).android?.publication);
      return isBuiltAlready && !fromSource.includes(name);
    })
    .map((name) => `The patch of ${name} has no effect: expo.autolinking.buildFromSource lacks it`);
}

/**
 * An update is only installed if its runtime version equals that of the release, whatever the release's settings are.
 */
export function runtimeVersionProblems(scratch, settings) {
  const tools = join(root, 'node_modules/expo-updates');
  return ['android', 'ios'].map((platform) => {
    const script = join(tools, 'utils/build/createUpdatesResources.js');
    const build = [platform, root, scratch, 'only-fingerprint', 'index.ts', 'production'];
    runCommand('node', [script, ...build], {
      ...settings,
      BUILD_NUMBER: '7',
      GOOGLE_SERVICES: 'package.json',
    });
    const ofUpdate = runCommand('expo-updates', ['runtimeversion:resolve', '--platform', platform]);
    return (
      JSON.parse(ofUpdate).runtimeVersion !== readFileSync(join(scratch, 'fingerprint'), 'utf8') &&
      `No update would fit a release for ${platform}: their runtime versions differ`
    );
  });
}
